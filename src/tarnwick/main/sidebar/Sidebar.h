#pragma once

#include "tarnwick/ui/TabBar.h"

namespace Vornhelm::Tarnwick::Main::Sidebar {

/// The menu's tab bar.
class Sidebar : public TabBar {
    REFLECTED(Sidebar, TabBar)

  public:
    void AddPlayTab(const Tab& tab) { AddTab(_playButton, tab); }
    void AddProfileTab(const Tab& tab) { AddTab(_profileButton, tab); }
    void AddInventoryTab(const Tab& tab) { AddTab(_inventoryButton, tab); }
    void AddClanTab(const Tab& tab) { AddTab(_clanButton, tab); }
    void AddFriendsTab(const Tab& tab) { AddTab(_friendsButton, tab); }
    void AddSettingsTab(const Tab& tab) { AddTab(_settingsButton, tab); }
    void AddMessagesTab(const Tab& tab) { AddTab(_messagesButton, tab); }

  private:
    Ref<TabButton> _playButton, _profileButton, _inventoryButton, _clanButton, _friendsButton,
        _settingsButton, _messagesButton;
};

}  // namespace Vornhelm::Tarnwick::Main::Sidebar
