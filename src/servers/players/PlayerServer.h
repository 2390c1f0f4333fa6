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

/// The player service: profiles, friends, lobbies, messages and items over a websocket, for as long as this
/// object lives.
///
/// Changes to the store are saved before players are told about them. Lobbies, and who is online or in a
/// match, exist only in memory.
class PlayerServer {
  public:
    struct Settings {
        /// Must be a loopback address unless there is a certificate, because sign-ins carry passwords.
        std::string host = "127.0.0.1";
        int port = 2223;                                   // 0 picks a free port
        std::filesystem::path certificate = {}, key = {};  // PEM
        /// Contains Promotion.json, with the picture and the page that it refers to.
        std::filesystem::path assets = "assets/Services";

        /// If set, every sign-in gets this answer.
        std::optional<Vornhelm::Tarnwick::ServiceProtocol::Alert> refusal = {};
        /// Names and IDs of players who are not admitted to running matches.
        std::vector<std::string> banned = {};

        /// Determines what players find in cases and after matches.
        std::uint64_t seed = std::random_device()();
        /// Whether a player is in a room of that name. Matches are only rewarded if this confirms it.
        std::function<bool(const std::string& room, AccountId player)> isInRoom = {};
        /// On average, players get rewards at most once in this time, because no match can be played faster.
        std::chrono::milliseconds minMatchTime{180'000};

        /// Connections without a sign-in are closed after this time.
        std::chrono::milliseconds timeToSignIn{10'000};
        /// How long a party's search waits for its disconnected owner, whose game tries to reconnect for ten
        /// seconds.
        std::chrono::milliseconds searchTimeout{12'000};
        /// How long disconnected players keep their place in the lobby.
        std::chrono::milliseconds lobbyTimeout{60'000};
        /// How long a connection may be silent.
        std::chrono::milliseconds silence{20'000};
    };

    PlayerServer(Store& store, const Settings& settings);
    ~PlayerServer();

    int Port() const;
    int ClientCount() const;

    /// For operators: makes the master client of the player's match kick the player.
    void KickFromMatch(AccountId player);

  private:
    class Service;
    std::unique_ptr<Service> _service;
};

}  // namespace Servers
