#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "realtime/Server.h"
#include "servers/backend/BackendServer.h"
#include "servers/players/PlayerServer.h"
#include "servers/store/Store.h"

namespace Servers {

/// All services that the game talks to, over one store, for as long as this object lives.
class LocalServices {
  public:
    struct Settings {
        /// Only a loopback address keeps other machines out.
        std::string address = "127.0.0.1";
        std::filesystem::path store;
        /// assets/Services: the promotion, and pictures of the built-in players.
        std::filesystem::path assets;
        /// PEM files, which other addresses need: players send their passwords.
        std::filesystem::path certificate = {}, key = {};
        /// Players are told this in place of being served.
        std::optional<Vornhelm::Tarnwick::ServiceProtocol::Alert> refusal = {};
        /// See PlayerServer::Settings.
        std::uint64_t seed = std::random_device()();
    };
    /// Raises when another program has their ports.
    explicit LocalServices(const Settings& settings);

    int ClientCount() const { return _players.ClientCount() + _rooms.ClientCount() + _backend.ClientCount(); }

    /// Whether services answer at an address.
    static bool Answer(const std::string& address);

  private:
    Realtime::Server _rooms;  // the first one: where others have its port, they also have the store open
    Store _store;
    PlayerServer _players;   // asks the rooms
    BackendServer _backend;  // the last one: when it answers, all do
};

}  // namespace Servers
