#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "realtime/Server.h"
#include "servers/backend/BackendServer.h"
#include "servers/players/PlayerServer.h"
#include "servers/store/Store.h"

namespace Servers {

/// All services that the game talks to, with one store. They run for as long as this object lives.
class LocalServices {
  public:
    struct Settings {
        /// Other machines can connect unless this is a loopback address.
        std::string address = "127.0.0.1";
        std::filesystem::path store;
        /// assets/Services: the promotion, and the built-in players' pictures.
        std::filesystem::path assets;
        /// PEM files. Needed for addresses other than loopback, because players send their passwords.
        std::filesystem::path certificate = {}, key = {};
        /// If set, players get this message instead of being served.
        std::optional<Vornhelm::Tarnwick::ServiceProtocol::Alert> refusal = {};
        /// See PlayerServer::Settings.
        std::uint64_t seed = std::random_device()();
    };
    /// Throws if another program uses the ports.
    explicit LocalServices(const Settings& settings);

    int ClientCount() const { return _players.ClientCount() + _rooms.ClientCount() + _backend.ClientCount(); }

    /// Whether the services answer at an address.
    static bool AreReachable(const std::string& address);

  private:
    Realtime::Server _rooms;  // first: if other services use its port, this throws before opening the store
    Store _store;
    PlayerServer _players;   // uses _rooms
    BackendServer _backend;  // last: when it answers, all services do
};

}  // namespace Servers
