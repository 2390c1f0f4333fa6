#include "tarnwick/weapons/KnifeParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(KnifeHitParameters, _targetProbes, _pattern, _patternHeight, _patternWidth, _patternRows,
       _patternColumns, _patternShape)
FIELDS(KnifeParameters, _hitInterval, _takeDuration, _hitImpulse, _armorPenetration, _damage, _backDamage,
       _hitParameters)

}  // namespace Vornhelm::Tarnwick::Inventory
