#pragma once

#include "tarnwick/main/lobby/LevelSelectDialog.h"
#include "tarnwick/main/lobby/LobbyChat.h"
#include "tarnwick/main/lobby/LobbyMembersView.h"
#include "tarnwick/main/lobby/LobbySearchGameView.h"
#include "tarnwick/main/lobby/LobbyToolbar.h"
#include "tarnwick/main/lobby/LobbyTypeSelectDialog.h"
#include "tarnwick/main/play/GameModeDialog.h"
#include "tarnwick/main/play/MatchmakingHelper.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Room {
class RoomConnectFailedException;
}

namespace Vornhelm::Tarnwick::Main::Lobby {

/// The party panel on the friends page: the party's members, options and chat, and its way into a match.
/// Changes to the party go to the service, and are shown when it pushes the changed party to all members.
///
/// Only the owner's game searches for a match. Starting a search marks the party as busy. The other members
/// then wait until the owner's game tells the service which room it is in, and follow it there.
class LobbyController : public TabController<LobbyController>, public ServiceLobby {
    REFLECTED(LobbyController, TabController<LobbyController>)

  public:
    // --- For the friends page; this panel has no tab of its own ---

    void Init() override;
    void OnOpen() override;
    void OnClose() override {}
    /// Leaving the page means leaving the party, so the player is asked first.
    void RequestClose(Action<bool> answer) override;

    /// Raised after a refresh: the actions available for friends depend on the party.
    Event<>& Refreshed() { return _refreshed; }

    // --- Pushed by the service ---

    void RefreshLobby() override;
    void OnLobbyChatMessage(const Brannic::LobbyChatMessageEventArgs& message) override;
    void OnLobbyEvent(const Brannic::GameRoomEventArgs& room) override;

    // --- Set by the owner ---

    void SetSelectedLevels(const LevelSelectDialog::Names& names);
    /// Tells the service whether the party is idle.
    void SendReady(bool isReady);

    // --- Matches ---

    static RoomAccess ToRoomVisibility(LobbyType type);
    /// Returns the message for the chat.
    static std::string FormatConnectFailure(const Room::RoomConnectFailedException& error);
    /// Called when the player has dropped out of the match, for example because of a lost connection. After
    /// signing in again, they follow the party back into it, unless they were kicked.
    static void ForgetMatch() { _hasFollowed = RoomService::Client().WasKicked(); }

  protected:
    void WhenDestroyed() override;

  private:
    Task<> AskToLeave(Action<bool> answer);

    // --- Display ---
    void OnOpenedInLobby();
    /// Resets the panel when the player has left the party or changed to another one.
    void ForgetParty();
    /// Lays out the panel with or without a party.
    void Arrange(bool isInLobby);
    void ApplyLobbyFlag(const Brannic::BackendLobby& lobby);
    /// Both handle a party that searches or plays. `hasChanged` is true if it was idle before, or is shown
    /// for the first time.
    void LeadBusyParty(bool hasChanged);
    void FollowBusyParty(const Brannic::BackendLobby& lobby, bool hasChanged);
    void RefreshToolbar(const Brannic::BackendLobby& lobby);

    // --- Player actions ---
    void OnGameModeButton();
    void OnLevelsButton();
    void OnLobbyTypeButton();
    void SendChatMessage(const std::string& text);
    void SendGameMode(const std::string& mode);
    void SendLobbyType(LobbyType type);
    void SendSetting(const char* setting, Json value);

    // --- The way into a match ---
    void StartMatchmaking();
    Task<> StartOwnerSearch();
    Task<RoomResult> FindOrCreateRoom();
    void CancelSearch();
    void ResetLobbyFlag();
    Task<> JoinLobbyRoom(std::shared_ptr<const Brannic::GameRoomRecord> room);
    void OnSearchStatus(const RegionRef& region, int players, int ping);
    void ReportFailure(const std::exception_ptr& error);

    Ref<Button> _createLobbyButton;
    Ref<Button> _startButton;  // its parent is only visible to the owner
    Ref<LobbyMembersView> _lobbyMembersView;
    Ref<LobbyChat> _lobbyChat;
    Ref<LobbyToolbar> _lobbyToolbar;
    Ref<Button> _leaveButton;
    Ref<Play::GameModeDialog> _gameModeDialog;
    Ref<LobbyTypeSelectDialog> _lobbyTypeSelectDialog;
    Ref<LevelSelectDialog> _levelSelectDialog;
    Ref<MatchmakingHelper> _matchmakingHelper;
    Ref<LobbySearchGameView> _searchGameView;

    /// Contains the friends list while there is no party.
    Ref<View> _aloneView;
    // The friends list makes room for a party by moving between two parents.
    Ref<RectTransform> _friends, _friendsAlone, _friendsInParty;
    /// The part below the members, who take up one row or two.
    Ref<RectTransform> _lowerPart;

    Event<> _refreshed;
    Ref<Skerrow> _service;
    std::string _lobbyId;  // the party that is shown
    bool _wasIdle = true;  // the party's state when it was last shown
    /// Whether the player has joined the party's match since the party was last idle. Static, because loading
    /// a match closes the menu.
    static inline bool _hasFollowed = false;
    bool _isSearchRequested = false;  // requested by the player, but not yet confirmed by the service
    // Set while the player is searching for a match, joining it or loading it.
    std::optional<CancellationSource> _search;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
