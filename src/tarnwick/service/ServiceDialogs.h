#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Vornhelm::Tarnwick {

/// What the player is told when something is wrong with the service.
struct ServiceDialogs {
    /// The connection is lost, and why. The game begins anew when he has read it.
    static void ShowConnectionLost(const std::optional<std::string>& why);
    /// Why the service does not serve this game: see ServiceProtocol::Alert. Others show nothing. Who is in a
    /// match leaves it first.
    static void ShowErrorDialog(std::int32_t kind);
    /// The service has refused something: see ServiceProtocol::Notice.
    static void ShowNotice(std::int32_t notice);
};

}  // namespace Vornhelm::Tarnwick
