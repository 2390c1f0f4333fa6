#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/main/friends/FriendsScrollView.h"
#include "tarnwick/main/lobby/LobbyController.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The page with the player's friends and party. While it is open, it keeps the friends up to date.
class FriendsTabController : public TabController<FriendsTabController> {
    REFLECTED(FriendsTabController, TabController<FriendsTabController>)

  public:
    void Init() override;
    /// Asks the party's panel whether the page may be closed.
    void RequestClose(Action<bool> answer) override { _lobbyController->RequestClose(std::move(answer)); }

  protected:
    void OnOpen() override;
    void OnClose() override;
    void EachFrame() override;

  private:
    /// Lists the friends from the top, filtered by the current text of the search field.
    void Reload();
    void OnFriendChanged(const UserRef& user);
    /// Updates the list, or postpones that while the menu of a player who stays in the list is open.
    void UpdateList();
    /// Updates what the rows offer, which depends on the party.
    void RefreshRows();
    std::vector<UserRef> BuildList() const;
    void UpdateCounter();

    /// Its text in the scene file is a format for the number of friends online, the total number, and the
    /// word for "online".
    Ref<Label> _inGameText;
    Ref<FriendsScrollView> _friendsScrollView;
    Ref<TextInput> _searchField;
    Ref<Button> _searchButton;
    Ref<Lobby::LobbyController> _lobbyController;

    std::string _counterFormat;
    bool _isOutdated = false;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
