#pragma once

#include "engine/data/Json.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// What a match has earned the player: experience, rewards, statistics. The service is asked for it until it
/// has answered. Without a connection a claim waits for the next sign-in, also when the match is over by
/// then, or the game has been started anew: a small file keeps it for the player.
class MatchClaims {
  public:
    /// The player is in this room: region, '%', name. Friends see it, and can follow him there. The service
    /// may also hear of it later, when it is away just now.
    static void EnterMatch(const std::string& room);

    /// The answer; null when the service could not do it, which the player is told, or when somebody else has
    /// signed in.
    static Task<Json> Claim(JsonMap message);
    /// Something but statistics waits for a connection.
    static bool AreWaiting();

    // --- For the connection ---

    static void OnSignedIn();
    /// He has another account now.
    static void Drop();
};

}  // namespace Vornhelm::Tarnwick
