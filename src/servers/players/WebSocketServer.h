#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/runtime/Error.h"

namespace Servers {

/// Serves many clients over websockets, and a few files for browsers on the same port.
///
/// It has a thread of its own, which calls the handler and runs posted work, one call at a time. So this code
/// needs no locks, but must not take long. Send and Close must be called on that thread. An error or misuse
/// ends at most the connection concerned. All work for connections, including their opening and encryption,
/// is done in turns: see Realtime::Turns.
class WebSocketServer {
  public:
    struct Settings {
        std::string host = "127.0.0.1";
        int port = 0;  // 0 picks a free port
        /// PEM files. If set, all traffic is encrypted.
        std::filesystem::path certificate, key;
        /// By path, such as "/banner.jpg". A missing file is answered with "not found".
        std::map<std::string, std::filesystem::path> files;
        /// Silent clients are pinged after half of this time, and dropped after all of it.
        std::chrono::milliseconds silence{20'000};
        std::size_t largestFrame = 1 << 20;
        std::size_t maxUnsent = 4 << 20;  // to one client; with more, it is dropped
        // For all clients together. Beyond these limits, the network that holds the most has to give way: see
        // Realtime::Holders.
        int maxClients = 500;
        std::size_t maxHeld = 256 << 20;  // bytes waiting to be sent, or for the rest of a message
    };

    /// IDs are never reused.
    using ClientId = std::int64_t;

    class Handler {
      public:
        virtual ~Handler() = default;
        /// `address` is where the client has reached this server, such as "http://127.0.0.1:2223". `network`
        /// is where the client connects from: see NetworkOf.
        virtual void OnOpened(ClientId client, const std::string& address, const std::string& network) = 0;
        virtual void OnText(ClientId client, std::string text) = 0;
        /// Called once for each client that was opened, unless the server stops first. Nothing reaches the
        /// client any more.
        virtual void OnClosed(ClientId client) = 0;
        /// Returns the client's priority. If a network has too many clients, those with the lowest one are
        /// dropped first.
        virtual int PriorityOf(ClientId) const { return 0; }
    };

    /// Throws if the address is in use or a PEM file cannot be used. The handler is only called after Start.
    WebSocketServer(Settings settings, Handler& handler);
    /// Drops all clients without calling the handler.
    ~WebSocketServer();

    int Port() const;
    void Start();
    /// Nothing runs any more when this returns.
    void Stop();

    /// The Post functions can be called from any thread.
    void Post(std::function<void()> work);
    void PostLater(std::chrono::milliseconds delay, std::function<void()> work);
    /// Runs work for a client when it is the client's turn, unless the client has disconnected by then.
    void Post(ClientId client, std::function<void()> work);

    void Send(ClientId client, std::string text);
    /// Closes the connection after sending everything that is pending.
    void Close(ClientId client);

    struct Network;
    class Connection;

  private:
    std::shared_ptr<Network> _network;
};

}  // namespace Servers
