#include "tarnwick/effects/CharacterImpactsEmitter.h"

#include "tarnwick/core/ResourceLoader.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(CharacterImpactParams, _particles, _effectDetails)
FIELDS(CharacterImpactsEmitter)

void CharacterImpactsEmitter::Setup() {
    _parameters = ResourceLoader::Load<CharacterImpactParams>("Settings/CharacterImpactParams");
    CharacterImpactEffects::Setup(_parameters->Details());
}

void CharacterImpactsEmitter::Emit(const Vector3& position, const Vector3& direction, bool isLocal) {
    CharacterImpactEffects::Emit(OnlyKind, position, -direction, isLocal);
}

}  // namespace Vornhelm::Tarnwick::Effects
