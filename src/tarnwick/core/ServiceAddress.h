#pragma once

#include <string>

#include "engine/runtime/TcpSocket.h"

namespace Vornhelm::Tarnwick {

/// Where the game finds its services. The program sets the host when it starts. Tests that run in parallel
/// use loopback addresses of their own.
struct ServiceAddress {
    std::string host = "127.0.0.1";
    int webSocketPort = 2223;

    /// Returns the address of the player service. The connection is encrypted unless the service is on this
    /// machine.
    std::string WebSocket() const {
        return (Engine::IsThisMachine(host) ? "ws://" : "wss://") + HostAndPort() + "/";
    }

    static ServiceAddress& Current() {
        static ServiceAddress& address = *new ServiceAddress;
        return address;
    }

  private:
    std::string HostAndPort() const {
        return (host.find(':') == std::string::npos ? host : "[" + host + "]") + ":" +
               std::to_string(webSocketPort);
    }
};

}  // namespace Vornhelm::Tarnwick
