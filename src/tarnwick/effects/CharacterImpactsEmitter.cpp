#include "tarnwick/effects/CharacterImpactsEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(CharacterImpactsEmitter)

void CharacterImpactsEmitter::Setup() {}
void CharacterImpactsEmitter::Emit(const Vector3&, const Vector3&, bool) {}

}  // namespace Vornhelm::Tarnwick::Effects
