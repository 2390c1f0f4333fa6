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

/// The player's party, on the page of his friends: who is in it, what it plays, its chat, and its way into a
/// match. It keeps nothing of the party itself. All that is done here goes to the service, and shows when the
/// service has pushed the changed party to everybody in it.
///
/// Only the owner's game searches. Its start sets the party's flag to "busy"; the others then wait until the
/// owner's game has told the service in which room it is, and follow him there.
class LobbyController : public TabController<LobbyController>, public ServiceLobby {
    REFLECTED(LobbyController, TabController<LobbyController>)

  public:
    // --- For the page of friends: this stands in no tab bar ---

    void Init() override;
    void OnOpen() override;
    void OnClose() override {}
    /// Who leaves the page leaves his party. He is asked.
    void RequestClose(Action<bool> answer) override;

    /// The party has changed, and with it what can be done with friends.
    Event<>& Refreshed() { return _refreshed; }

    // --- What the service pushes ---

    void RefreshLobby() override;
    void OnLobbyChatMessage(const Brannic::LobbyChatMessageEventArgs& message) override;
    void OnLobbyEvent(const Brannic::GameRoomEventArgs& room) override;

    // --- What the owner sets ---

    void SetSelectedLevels(const LevelSelectDialog::Names& names);
    /// Whether the party is idle.
    void SendReady(bool isReady);

    // --- Parts of the way into a match ---

    static RoomAccess ToRoomVisibility(LobbyType type);
    /// In words for the chat.
    static std::string FormatConnectFailure(const Room::RoomConnectFailedException& error);
    /// The player has lost his match with his connection, or to another device of his: signed in again, he
    /// follows his party anew.
    static void ForgetMatch() { _hasFollowed = false; }

  protected:
    void WhenDestroyed() override;

  private:
    Task<> AskToLeave(Action<bool> answer);

    // --- What it shows ---
    void OnOpenedInLobby();
    /// Nothing of a party may show in the next one, into which he may go right away.
    void ForgetParty();
    /// Puts the friends beside the party.
    void Arrange(bool isInLobby);
    void ApplyLobbyFlag(const Brannic::BackendLobby& lobby);
    /// It searches or plays. It is news when it was idle before, or is shown for the first time.
    void LeadBusyParty(const Brannic::BackendLobby& lobby, bool isNews);
    void FollowBusyParty(const Brannic::BackendLobby& lobby, bool isNews);
    void RefreshToolbar(const Brannic::BackendLobby& lobby);

    // --- What the player does ---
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
    void TellOfFailure(const std::exception_ptr& error);

    Ref<Button> _createLobbyButton;
    Ref<Button> _startButton;  // its parent is only there for the owner
    Ref<LobbyMembersView> _lobbyMembersView;
    Ref<LobbyChat> _lobbyChat;
    Ref<LobbyToolbar> _lobbyToolbar;
    Ref<Button> _leaveButton;
    Ref<Play::GameModeDialog> _gameModeDialog;
    Ref<LobbyTypeSelectDialog> _lobbyTypeSelectDialog;
    Ref<LevelSelectDialog> _levelSelectDialog;
    Ref<MatchmakingHelper> _matchmakingHelper;
    Ref<LobbySearchGameView> _searchGameView;

    /// Stands beside the friends while there is no party.
    Ref<View> _aloneView;
    // The friends make room for a party: their list stands in one of two places.
    Ref<RectTransform> _friends, _friendsAlone, _friendsInParty;
    /// Below the members, who stand in one row or two.
    Ref<RectTransform> _lowerPart;

    Event<> _refreshed;
    Ref<Skerrow> _service;
    std::string _lobbyId;  // of the party that is shown
    bool _wasIdle = true;  // the party, when it was shown last
    /// The party into a match, since it was idle. It outlives the menu, which a lost connection ends.
    static inline bool _hasFollowed = false;
    bool _startsSearch = false;  // the player has asked for it, and the service has not yet answered
    std::optional<CancellationSource> _search;  // until its match has loaded; also while he follows the owner
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
