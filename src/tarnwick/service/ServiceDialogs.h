#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// What the player is told when something is wrong with the service.
struct ServiceDialogs {
    /// The connection is lost, and why. The game begins anew when he has read it.
    static void ShowConnectionLost(const std::optional<std::string>& why);
    /// It is back, but the player's party is not.
    static void ShowLobbyLost();
    /// Why the player is back from a match. He reads it first, whatever is lost meanwhile.
    static void ShowMatchEnd(const std::string& why);
    /// Only the backend is lost. Gives way to the above, which connects to both again.
    static void ShowBackendLost(const std::optional<std::string>& title, Engine::Action<> tryAgain);
    /// Why the service does not serve this game: see ServiceProtocol::Alert. Others show nothing. Who is in a
    /// match leaves it first.
    static void ShowErrorDialog(std::int32_t kind);
    /// The service has refused something: see ServiceProtocol::Notice.
    static void ShowNotice(std::int32_t notice);
};

}  // namespace Vornhelm::Tarnwick
