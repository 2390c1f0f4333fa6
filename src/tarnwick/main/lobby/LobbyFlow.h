#pragma once

#include <string>

#include "engine/runtime/Cancellation.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/search/RoomClient.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// The player's actions on parties and on other players' matches, with their confirmations, wait dialogs and
/// alerts. They tell the player about a failure; only JoinRoom and RunMenuFlow throw instead.
class LobbyFlow {
  public:
    // --- The player's own party ---

    static Task<> CreateLobby();
    /// Asks the player to confirm.
    static Task<> LeaveLobby();
    static Task<> InvitePlayer(std::string playerId);

    // --- Other players' parties ---

    /// Asks players who are already in a party to confirm; they leave it only once the new one accepts them.
    static Task<> JoinLobby(std::string lobbyId);
    static Task<> DeclineInvite(std::string lobbyId);

    // --- Matches ---

    /// Like RoomClient::JoinRoom, but retries for about 35 s while the room keeps the player's former place.
    static Task<> JoinRoom(std::string region, std::shared_ptr<JoinRoomRequest> request,
                           RoomClient::StatusHandler handler, CancellationToken token);
    /// Joins the match that a friend is playing, in any region.
    static Task<> JoinFriendGame(std::shared_ptr<const Brannic::GameRoomRecord> room);
    /// Takes the player from the current room into its match, and back to the menu afterwards. Every way from
    /// the menu into a match ends here. Completes when the match begins to load; until then, cancelling
    /// leaves the room.
    static Task<> RunMenuFlow(CancellationToken cancellation = {});
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
