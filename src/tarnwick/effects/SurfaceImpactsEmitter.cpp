#include "tarnwick/effects/SurfaceImpactsEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(SurfaceImpactsEmitter)

void SurfaceImpactsEmitter::Setup() {}
void SurfaceImpactsEmitter::Emit(Inventory::WeaponId, const SurfaceHits&, Player::ViewMode) {}
void SurfaceImpactsEmitter::ClearDecals() {}

}  // namespace Vornhelm::Tarnwick::Effects
