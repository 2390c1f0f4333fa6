#include "tarnwick/weapons/bomb/BombExtendedParameters.h"

#include "engine/drawing/ParticleSystem.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombBeepStep, _time, _interval)
FIELDS(BombExtendedParameters, _explosionParticle, _bombRotation, _bombOffset, _explosionParticleOffset,
       _beepSteps, _finalClipTime, _plantedIndicatorBrightness, _plantedIndicatorFlare,
       _detonatedIndicatorFlare, _indicatorBrigthnes, _indicatorSignalInterval)

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
