#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "protocol/players/Texts.h"
#include "servers/store/Change.h"

namespace Servers {

class Store;

/// The players' service: profiles, friends, lobbies, messages and items, over websocket, for as long as this
/// object lives.
///
/// What a player is told stands in the store already. Lobbies and matches end with the service.
class PlayerServer {
  public:
    struct Settings {
        /// A loopback address, or one with a certificate: sign-ins carry passwords.
        std::string host = "127.0.0.1";
        int port = 2223;                                   // 0 takes a free one
        std::filesystem::path certificate = {}, key = {};  // PEM
        /// Holds Promotion.json and its pictures.
        std::filesystem::path assets = "assets/Services";

        /// Answers every sign-in with this.
        std::optional<Vornhelm::Tarnwick::ServiceProtocol::Alert> refusal = {};
        /// Names and ids of players whom running matches do not admit.
        std::vector<std::string> unwelcome = {};

        /// Decides what players find in cases and after matches.
        std::uint64_t seed = std::random_device()();
        /// Whether a player is in a room of that name: matches in no other are rewarded.
        std::function<bool(const std::string& room, AccountId player)> isInRoom = {};
        /// On average a player gets rewards once in this time at most, as no match can be played faster.
        std::chrono::milliseconds shortestMatch{180'000};

        /// Who has not signed in by then loses his connection.
        std::chrono::milliseconds timeToSignIn{10'000};
        /// So long the search of a party waits for its owner, whose game tries for ten seconds to come back.
        std::chrono::milliseconds searchPatience{12'000};
        /// After that long without a connection a player loses his place in the lobby.
        std::chrono::milliseconds lobbyPatience{60'000};
        /// How long a connection may be silent.
        std::chrono::milliseconds silence{20'000};
    };

    PlayerServer(Store& store, const Settings& settings);
    ~PlayerServer();

    int Port() const;
    int ClientCount() const;

    /// For operators: the master client of the player's match throws him out.
    void KickFromMatch(AccountId player);

  private:
    class Service;
    std::unique_ptr<Service> _service;
};

}  // namespace Servers
