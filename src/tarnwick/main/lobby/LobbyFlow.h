#pragma once

#include <string>

#include "engine/runtime/Cancellation.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/search/RoomClient.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// What a player does about parties and about the matches of others, with its questions, waits and alerts.
/// Whoever starts one of these from the menu only waits for its end; failures have been told by then.
class LobbyFlow {
  public:
    // --- The player's own party ---

    static Task<> CreateLobby();
    /// Asks first.
    static Task<> LeaveLobby();
    static Task<> InvitePlayer(std::string playerId);

    // --- Those of others ---

    /// Who is in a party is asked first, and leaves it if the other one takes him.
    static Task<> JoinLobby(std::string lobbyId);
    static Task<> DeclineInvite(std::string lobbyId);

    // --- Matches ---

    /// As RoomClient does. The room may still keep the player's place from before: then it takes up to 25 s.
    static Task<> JoinRoom(std::string region, std::shared_ptr<JoinRoomRequest> request,
                           RoomClient::StatusHandler handler, CancellationToken token);
    /// Into the match in which a friend plays, in whatever region.
    static Task<> JoinFriendGame(std::shared_ptr<const Brannic::GameRoomRecord> room);
    /// From the room in which the player is into its match, and back to the menu when that is over: all ways
    /// into a match end here, that from Play too. It is done when the match loads; until then he can still
    /// give up, and leaves the room.
    static Task<> RunMenuFlow(CancellationToken cancellation = {});
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
