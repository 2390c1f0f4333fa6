#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "tarnwick/backend/client/models/ChatRecords.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/service/ServiceMatch.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick {

/// Receives the service's pushed messages for the player: the main menu or, in a match, MessagesSupport.
class ServiceMenu {
  public:
    virtual ~ServiceMenu() = default;
    virtual void ShowMessageNotification(const Brannic::ChatMessageEventArgs& message) = 0;
    virtual void ShowFriendRequestNotification(const std::shared_ptr<Brannic::BackendUser>& user) = 0;
    /// The same player may invite again; only the latest invitation counts.
    virtual void ShowLobbyInvite(const std::shared_ptr<const Brannic::LobbyInvite>& invite) = 0;
};

/// The panel of the player's party.
class ServiceLobby {
  public:
    virtual ~ServiceLobby() = default;
    /// Called when the lobby in the profile has changed or is gone.
    virtual void RefreshLobby() = 0;
    virtual void OnLobbyChatMessage(const Brannic::LobbyChatMessageEventArgs& message) = 0;
    /// Called when the room for the party's match exists.
    virtual void OnLobbyEvent(const Brannic::GameRoomEventArgs& room) = 0;
};

/// The screens that show pushed messages. A screen registers itself when it is ready, and its reference
/// becomes null when it is destroyed. Changes of the profile are applied even while a screen is missing.
struct ServiceScreens {
    static inline Ref<ServiceMenu> Menu;
    /// Invitations that arrived while there was no menu. The service does not repeat them.
    static inline std::vector<std::shared_ptr<const Brannic::LobbyInvite>> MissedInvites;
    static void SetMenu(const Ref<ServiceMenu>& menu) {
        Menu = menu;
        for (const auto& invite : std::exchange(MissedInvites, {})) menu->ShowLobbyInvite(invite);
    }

    /// Unsent messages by the partner's ID. They are kept here because a lost connection recreates the menu.
    static inline std::map<std::string, std::string> Drafts;

    static inline Ref<ServiceLobby> Lobby;
    /// The party's match, if it was announced while there was no panel. The panel joins it on opening.
    static inline std::shared_ptr<const Brannic::GameRoomRecord> MissedRoom;

    static inline Ref<ServiceMatch> Match;

    /// Shown while the menu searches for a match. A search continues if the connection is only lost briefly.
    static inline Ref<View> Search;
    static bool IsSearching() { return Search && Search->IsShown(); }

    /// Set from the moment when a match starts loading until the player has left it. Takes the player out of
    /// the match, wherever they are in it, and then shows them the reason. While this is set, only the match
    /// itself loads scenes.
    static inline std::function<void(const std::string& reason)> LeaveMatch;
};

}  // namespace Vornhelm::Tarnwick
