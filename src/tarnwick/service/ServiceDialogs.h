#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Tells the player what is wrong with the services.
struct ServiceDialogs {
    /// Reports a lost connection and its reason. The game starts over when the player closes the dialog.
    static void ShowConnectionLost(const std::optional<std::string>& why);
    /// Reports that the connection is back, but the player's party no longer exists.
    static void ShowLobbyLost();
    /// Explains why the player is back from a match. This dialog stays in front of those about a lost
    /// connection.
    static void ShowMatchEnd(const std::string& why);
    /// Reports that only the backend is lost. ShowConnectionLost replaces this dialog, because it reconnects
    /// to both services.
    static void ShowBackendLost(const std::optional<std::string>& title, Engine::Action<> tryAgain);
    /// Explains why the service does not serve this game: see ServiceProtocol::Alert. Other numbers show
    /// nothing. A player who is in a match leaves it first.
    static void ShowErrorDialog(std::int32_t kind);
    /// Reports that the service has refused something: see ServiceProtocol::Notice.
    static void ShowNotice(std::int32_t notice);
};

}  // namespace Vornhelm::Tarnwick
