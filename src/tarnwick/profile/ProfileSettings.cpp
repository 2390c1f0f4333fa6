#include "tarnwick/profile/ProfileSettings.h"

namespace Vornhelm::Tarnwick::Profile {

FIELDS(LevelDefinition, _icon, _rank, _step)
FIELDS(ProfileSettings, _startLevelUpXp, _levelUpXpK, _levels)

}  // namespace Vornhelm::Tarnwick::Profile
