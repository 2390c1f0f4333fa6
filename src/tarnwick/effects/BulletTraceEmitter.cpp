#include "tarnwick/effects/BulletTraceEmitter.h"

#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/effects/BulletTraceCameraTrigger.h"
#include "tarnwick/effects/BulletTraceEffectParams.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(BulletTraceEmitter)

void BulletTraceEmitter::Setup(const Ref<Camera>& camera) {
    _parameters = ResourceLoader::Load<BulletTraceEffectParams>("Settings/BulletTraceEffectParams");
    _cameraTrigger = camera->GetObject()->AddComponent<BulletTraceCameraTrigger>();
    _cameraTrigger->Setup(_parameters->_soundParameters);
    AbstractEffectsEmitter::Setup(_parameters->_effectDetails);
}

void BulletTraceEmitter::Resize(int count) {
    for (int i = 0; i < count; i++) {
        _idleTracers.push_back(Copy(_parameters->_prefab, GetTransform()));
        _idleTracers.back()->Initialize(_parameters);
    }
}

void BulletTraceEmitter::Clear() {
    for (auto* const tracers : {&_idleTracers, &_flyingTracers}) {
        for (const auto& tracer : *tracers) Destroy(tracer->GetObject());
        tracers->clear();
    }
}

void BulletTraceEmitter::Emit(const Vector3& startPosition, const Vector3& endPosition, BulletTraceType type,
                              bool isTps, bool isCollimatorView) {
    auto& tracers = _idleTracers.empty() ? _flyingTracers : _idleTracers;
    if (tracers.empty()) return;
    const Ref<BulletTracer> tracer = tracers.front();
    tracers.pop_front();
    tracer->Launch(startPosition, endPosition, type, isTps, isCollimatorView);
    (tracer->IsFlying() ? _flyingTracers : _idleTracers).push_back(tracer);
    if (isTps) _cameraTrigger->CheckNearMiss(startPosition, endPosition);
}

void BulletTraceEmitter::EachFrame() {
    std::erase_if(_flyingTracers, [this](const Ref<BulletTracer>& tracer) {
        tracer->Advance();
        if (!tracer->IsFlying()) _idleTracers.push_back(tracer);
        return !tracer->IsFlying();
    });
}

}  // namespace Vornhelm::Tarnwick::Effects
