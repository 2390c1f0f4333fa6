#pragma once

#include <string>

#include "engine/runtime/Task.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// What a player does about the parties of others, with its questions, waits and alerts. Whoever starts one
/// of these from the menu only waits for its end; failures have been told by then.
class LobbyFlow {
  public:
    /// Who is in a party is asked first, and leaves it by joining the other one.
    static Engine::Task<> JoinLobby(std::string lobbyId);
    static Engine::Task<> DeclineInvite(std::string lobbyId);

    /// From the room in which the player is into its match, and back to the menu when that is over. It ends
    /// when the match loads.
    static Engine::Task<> RunMenuFlow();
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
