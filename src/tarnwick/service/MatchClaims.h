#pragma once

#include "engine/data/Json.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// What a match has earned the player: experience, rewards and statistics. Each claim is sent until the
/// service has fulfilled it, but at most three times on one connection. Without a connection, it waits for
/// the next sign-in, even if the match is over by then or the game has been restarted: a small file keeps it
/// for the player.
class MatchClaims {
  public:
    /// Reports that the player is in this room: region, '%', name. Friends see it, and can follow. If the
    /// service is unavailable, the report is sent later.
    static void EnterMatch(const std::string& room);

    /// Returns the answer, or null if the service could not fulfil the claim or somebody else has signed in.
    /// The player is told if the claim has failed.
    static Task<Json> Claim(JsonMap message);
    /// Whether anything apart from statistics is waiting for a connection.
    static bool HasPending();

    // --- For the connection ---

    static void OnSignedIn();
    /// Called when the player has changed accounts.
    static void Drop();
};

}  // namespace Vornhelm::Tarnwick
