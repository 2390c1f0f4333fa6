#include "tarnwick/main/profile/ProfileController.h"

namespace Vornhelm::Tarnwick::Main::Profile {

FIELDS(ProfileController)

}  // namespace Vornhelm::Tarnwick::Main::Profile
