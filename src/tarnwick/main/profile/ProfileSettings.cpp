#include "tarnwick/main/profile/ProfileSettings.h"

namespace Vornhelm::Tarnwick::Profile {

FIELDS(LevelDefinition, _icon, _name)
FIELDS(ProfileSettings, _startLevelUpXp, _levelUpXpK, _levels)

}  // namespace Vornhelm::Tarnwick::Profile
