#include "tarnwick/effects/EffectsEmitters.h"

#include "tarnwick/effects/BulletTraceEmitter.h"
#include "tarnwick/effects/CharacterImpactsEmitter.h"
#include "tarnwick/effects/MuzzleFlashEmitter.h"
#include "tarnwick/effects/SurfaceImpactsEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

void EffectsEmitters::Setup(const Ref<Camera>& camera) {
    SurfaceImpactsEmitter::Instance()->Setup();
    CharacterImpactsEmitter::Instance()->Setup();
    MuzzleFlashEmitter::Instance()->Setup();
    BulletTraceEmitter::Instance()->Setup(camera);
}

}  // namespace Vornhelm::Tarnwick::Effects
