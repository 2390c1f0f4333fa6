#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "realtime/Server.h"
#include "servers/backend/BackendServer.h"
#include "servers/store/Store.h"

namespace Servers {

/// All services that the game talks to, over one store, for as long as this object lives.
class LocalServices {
  public:
    struct Settings {
        /// Only a loopback address keeps other machines out.
        std::string address = "127.0.0.1";
        std::filesystem::path store;
        std::filesystem::path pictures;  // of the built-in players
    };
    /// Raises when another program has their ports.
    explicit LocalServices(const Settings& settings);

    int ClientCount() const { return _rooms.ClientCount() + _backend.ClientCount(); }

    /// Whether services answer at an address.
    static bool Answer(const std::string& address);

  private:
    Store _store;
    BackendServer _backend;
    Realtime::Server _rooms;
};

}  // namespace Servers
