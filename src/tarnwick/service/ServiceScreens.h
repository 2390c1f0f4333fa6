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

/// The main menu, to which the service's pushes come.
class ServiceMenu {
  public:
    virtual ~ServiceMenu() = default;
    virtual void ShowMessageNotification(const Brannic::ChatMessageEventArgs& message) = 0;
    virtual void ShowFriendRequestNotification(const std::shared_ptr<Brannic::BackendUser>& user) = 0;
    /// The same player may invite again; the newer invitation counts.
    virtual void ShowLobbyInvite(const std::shared_ptr<const Brannic::LobbyInvite>& invite) = 0;
};

/// The panel of the player's party.
class ServiceLobby {
  public:
    virtual ~ServiceLobby() = default;
    /// The profile has another lobby entry, or none.
    virtual void RefreshLobby() = 0;
    virtual void OnLobbyChatMessage(const Brannic::LobbyChatMessageEventArgs& message) = 0;
    /// The room is there in which the party plays.
    virtual void OnLobbyEvent(const Brannic::GameRoomEventArgs& room) = 0;
};

/// Where the pushes are shown. A screen puts itself here when it is ready, and is forgotten when it is
/// destroyed. What comes while one is missing still changes the profile and raises its events.
struct ServiceScreens {
    static inline Ref<ServiceMenu> Menu;
    /// Invitations that came while there was none. The service does not repeat them.
    static inline std::vector<std::shared_ptr<const Brannic::LobbyInvite>> MissedInvites;
    static void SetMenu(const Ref<ServiceMenu>& menu) {
        Menu = menu;
        for (const auto& invite : std::exchange(MissedInvites, {})) menu->ShowLobbyInvite(invite);
    }

    /// What the player was writing, by the id of his partner. A lost connection makes the menu anew.
    static inline std::map<std::string, std::string> Drafts;

    static inline Ref<ServiceLobby> Lobby;
    /// The party's match, when it was called while there was no menu. The panel follows when it opens.
    static inline std::shared_ptr<const Brannic::GameRoomRecord> MissedRoom;

    static inline Ref<ServiceMatch> Match;

    /// Shown while the menu searches for a match. Connections that are lost meanwhile come back by
    /// themselves.
    static inline Ref<View> Search;
    static bool IsSearching() { return Search && Search->IsShown(); }

    /// Set from the moment when a match begins to load until the player is out of it: leads him out, wherever
    /// he stands in it. The menu shows the reason. Nobody loads another scene while this is set.
    static inline std::function<void(const std::string& reason)> LeaveMatch;
};

}  // namespace Vornhelm::Tarnwick
