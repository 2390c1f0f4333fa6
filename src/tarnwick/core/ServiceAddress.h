#pragma once

#include <string>

namespace Vornhelm::Tarnwick {

/// Where the game finds its services. The program sets the host at its start; tests that run side by side
/// take loopback addresses of their own.
struct ServiceAddress {
    std::string host = "127.0.0.1";

    /// The websocket service speaks without encryption on this machine only.
    std::string WebSocket() const {
        const bool isLocal = host.starts_with("127.") || host == "localhost" || host == "::1";
        const std::string shown = host.find(':') == std::string::npos ? host : "[" + host + "]";
        return (isLocal ? "ws://" : "wss://") + shown + ":2223/";
    }

    static ServiceAddress& Current() {
        static ServiceAddress& address = *new ServiceAddress;
        return address;
    }
};

}  // namespace Vornhelm::Tarnwick
