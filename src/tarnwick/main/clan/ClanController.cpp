#include "tarnwick/main/clan/ClanController.h"

namespace Vornhelm::Tarnwick::Main::Clan {

FIELDS(ClanController)

}  // namespace Vornhelm::Tarnwick::Main::Clan
