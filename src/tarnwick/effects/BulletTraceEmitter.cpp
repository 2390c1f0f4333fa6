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
        _tracers.push_back(Copy(_parameters->_prefab, GetTransform()));
        _tracers.back()->Initialize(_parameters);
    }
}

void BulletTraceEmitter::Clear() {
    for (const auto& tracer : _tracers) Destroy(tracer->GetObject());
    _tracers.clear();
    _next = 0;
}

void BulletTraceEmitter::Emit(const Vector3& startPosition, const Vector3& endPosition, BulletTraceType type,
                              bool isTps, bool isCollimatorView) {
    if (_tracers.empty()) return;
    _tracers[_next]->Launch(startPosition, endPosition, type, isTps, isCollimatorView);
    _next = (_next + 1) % _tracers.size();
    if (isTps) _cameraTrigger->CheckNearMiss(startPosition, endPosition);
}

void BulletTraceEmitter::EachFrame() {
    for (const auto& tracer : _tracers) tracer->Advance();
}

}  // namespace Vornhelm::Tarnwick::Effects
