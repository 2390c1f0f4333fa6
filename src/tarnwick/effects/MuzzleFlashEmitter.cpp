#include "tarnwick/effects/MuzzleFlashEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(MuzzleFlashEmitter)

void MuzzleFlashEmitter::Setup() {}
void MuzzleFlashEmitter::Emit(MuzzleFlashType, const Vector3&, const Vector3&, bool) {}

}  // namespace Vornhelm::Tarnwick::Effects
