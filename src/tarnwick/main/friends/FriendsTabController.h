#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/main/friends/FriendsScrollView.h"
#include "tarnwick/main/lobby/LobbyController.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The page of the player's friends, which it follows while it is open, and of his party.
class FriendsTabController : public TabController<FriendsTabController> {
    REFLECTED(FriendsTabController, TabController<FriendsTabController>)

  public:
    void Init() override;
    /// The party is asked.
    void RequestClose(Action<bool> answer) override { _lobbyController->RequestClose(std::move(answer)); }

  protected:
    void OnOpen() override;
    void OnClose() override;
    void EachFrame() override;

  private:
    /// From the top, with what the search field says now.
    void Reload();
    void OnFriendChanged(const UserRef& user);
    /// Shows what has changed, or later, when a menu is open.
    void KeepUp();
    /// What each row offers depends on the party as well.
    void RefreshRows();
    std::vector<UserRef> BuildList() const;
    void UpdateCounter();

    /// Its text is a format: friends online, all friends, the word for "online".
    Ref<Label> _inGameText;
    Ref<FriendsScrollView> _friendsScrollView;
    Ref<TextInput> _searchField;
    Ref<Button> _searchButton;
    Ref<Lobby::LobbyController> _lobbyController;

    std::string _counterFormat;
    bool _isOutdated = false;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
