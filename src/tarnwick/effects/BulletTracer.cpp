#include "tarnwick/effects/BulletTracer.h"

#include "engine/scene/Clock.h"
#include "tarnwick/effects/BulletTraceEffectParams.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(BulletTracer)

static constexpr float CurveLength = 100;  // metres over which the size changes

/// Two thin crossed strips, one metre long, so that the streak is visible from all sides.
static const AssetRef<Mesh>& Streak() {
    static const AssetRef<Mesh> streak = [] {
        constexpr float width = 0.005f, length = 0.5f;
        const auto mesh = MakeAsset<Mesh>();
        mesh->SetVertices({{-width, 0, -length},
                           {-width, 0, length},
                           {width, 0, -length},
                           {width, 0, length},
                           {0, -width, -length},
                           {0, -width, length},
                           {0, width, -length},
                           {0, width, length}});
        mesh->SetUvs({{0, 0}, {1, 0}, {0, 1}, {1, 1}, {0, 0}, {1, 0}, {0, 1}, {1, 1}});
        mesh->SetTriangles({0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7});
        return mesh;
    }();
    return streak;
}

void BulletTracer::Initialize(const AssetRef<BulletTraceEffectParams>& parameters) {
    _parameters = parameters;
    GetComponent<MeshFilter>()->SetMesh(Streak());
    _renderer = GetComponent<MeshRenderer>();
    SetFlying(false);
}

void BulletTracer::SetFlying(bool isFlying) {
    _isFlying = isFlying;
    _renderer->SetEnabled(isFlying);
}

void BulletTracer::Launch(const Vector3& start, const Vector3& end, BulletTraceType type, bool isTps,
                          bool isCollimatorView) {
    const TracerParams& tracer = _parameters->FindTracerParams(type);
    const TraceView& view = isTps ? _parameters->Tps : _parameters->Fps;
    _isTps = isTps;
    _scaleXY = tracer.scaleXYMultiplier * view.ScaleXY;
    _scaleZ = tracer.scaleZMultiplier * view.ScaleZ;
    _speed = tracer.speedMultiplier * view.Speed;
    if (isCollimatorView && !isTps) {
        _scaleXY *= _parameters->collimatorXYMult;
        _scaleZ *= _parameters->collimatorZMult;
        _speed *= _parameters->collimatorSpeedMult;
    }
    _start = start;
    _direction = (end - start).Normalized();
    _length = (end - start).Length();
    _distance = tracer.offsetMultiplier * view.Offset;
    SetFlying(_distance <= _length);
    if (!_isFlying) return;
    GetTransform()->SetRotation(Quaternion::LookRotation(_direction));
    GetTransform()->SetPosition(_start + _direction * _distance);
    GetTransform()->SetLocalScale({_scaleXY, _scaleXY, _scaleZ});
}

void BulletTracer::Advance() {
    if (!_isFlying) return;
    if (_distance > _length) return SetFlying(false);
    _distance += _speed * Clock::FrameTime() / 2;
    const TraceView& view = _isTps ? _parameters->Tps : _parameters->Fps;
    const float way = _distance / CurveLength;
    const float scaleXY = _scaleXY * view.TracingScaleXY.Evaluate(way);
    GetTransform()->SetPosition(_start + _direction * _distance);
    GetTransform()->SetLocalScale({scaleXY, scaleXY, _scaleZ * view.TracingScaleZ.Evaluate(way)});
}

}  // namespace Vornhelm::Tarnwick::Effects
