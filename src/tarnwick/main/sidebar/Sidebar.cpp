#include "tarnwick/main/sidebar/Sidebar.h"

namespace Vornhelm::Tarnwick::Main::Sidebar {

FIELDS(Sidebar, _playButton, _profileButton, _inventoryButton, _clanButton, _friendsButton, _settingsButton,
       _messagesButton)

}  // namespace Vornhelm::Tarnwick::Main::Sidebar
