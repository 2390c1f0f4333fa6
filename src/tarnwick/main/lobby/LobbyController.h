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

/// The party panel on the friends page: its members, what it plays, its chat, and its way into a match. The
/// panel keeps no party state of its own. Every action goes to the service, and takes effect when the service
/// pushes the changed party to all members.
///
/// Only the owner's game searches for a match. Starting a search sets the party's flag to "busy". The other
/// members then wait until the owner's game tells the service which room it is in, and follow it there.
class LobbyController : public TabController<LobbyController>, public ServiceLobby {
    REFLECTED(LobbyController, TabController<LobbyController>)

  public:
    // --- For the friends page; this panel has no tab of its own ---

    void Init() override;
    void OnOpen() override;
    void OnClose() override {}
    /// Leaving the page means leaving the party, so the player is asked first.
    void RequestClose(Action<bool> answer) override;

    /// Raised when the party has changed, and with it the actions available for friends.
    Event<>& Refreshed() { return _refreshed; }

    // --- Pushed by the service ---

    void RefreshLobby() override;
    void OnLobbyChatMessage(const Brannic::LobbyChatMessageEventArgs& message) override;
    void OnLobbyEvent(const Brannic::GameRoomEventArgs& room) override;

    // --- Set by the owner ---

    void SetSelectedLevels(const LevelSelectDialog::Names& names);
    /// Tells the service whether the party is idle.
    void SendReady(bool isReady);

    // --- Steps into a match ---

    static RoomAccess ToRoomVisibility(LobbyType type);
    /// Returns the message for the chat.
    static std::string FormatConnectFailure(const Room::RoomConnectFailedException& error);
    /// Called when a lost connection or the player's other device has ended the match. After signing in
    /// again, the player follows the party back into it, unless they were kicked.
    static void ForgetMatch() { _hasFollowed = RoomService::Client().WasKicked(); }

  protected:
    void WhenDestroyed() override;

  private:
    Task<> AskToLeave(Action<bool> answer);

    // --- Display ---
    void OnOpenedInLobby();
    /// Clears everything that belongs to the party: the player may join the next one right away.
    void ForgetParty();
    /// Moves the friends list beside the party, or back.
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

    /// Shown beside the friends list while there is no party.
    Ref<View> _aloneView;
    // The friends list makes room for a party by moving between two parents.
    Ref<RectTransform> _friends, _friendsAlone, _friendsInParty;
    /// The part below the members, who take up one row or two.
    Ref<RectTransform> _lowerPart;

    Event<> _refreshed;
    Ref<Skerrow> _service;
    std::string _lobbyId;  // the party that is shown
    bool _wasIdle = true;  // the party's state when it was last shown
    /// Whether the player has followed the party into a match since it was idle. Outlives the menu, which a
    /// lost connection closes.
    static inline bool _hasFollowed = false;
    bool _isSearchRequested = false;  // requested by the player, but not yet confirmed by the service
    // Set from the start of a search, or of following the owner, until the match has loaded.
    std::optional<CancellationSource> _search;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
