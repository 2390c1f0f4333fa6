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

/// Talks websocket with many clients, and gives browsers a few files on the same port.
///
/// It has one thread of its own. The handler is called there, and posted work runs there, one after the
/// other: none of it needs locks, and none of it may take long. The operations below are for that thread,
/// too, but for Post. What breaks or misuses a connection ends that connection only. All that connections
/// cost, their opening and encryption included, is done by turns: see Realtime::Turns.
class WebSocketServer {
  public:
    struct Settings {
        std::string host = "127.0.0.1";
        int port = 0;  // 0 takes a free one
        /// PEM files. With them all traffic is encrypted.
        std::filesystem::path certificate, key;
        /// By path: "/banner.jpg". A missing file is "not found".
        std::map<std::string, std::filesystem::path> files;
        /// Clients are pinged after half of it, and given up after all of it.
        std::chrono::milliseconds silence{20'000};
        std::size_t largestFrame = 1 << 20;
        std::size_t mostUnsent = 4 << 20;  // to one client, who is dropped then
        // Of all together. Beyond it, those give way who have most: see Realtime::Holders.
        int mostClients = 500;
        std::size_t mostHeld = 256 << 20;  // bytes that wait to be sent, or for the rest of a message
    };

    /// Never used again.
    using ClientId = std::int64_t;

    class Handler {
      public:
        virtual ~Handler() = default;
        /// `address` is how the client has found this server: "http://127.0.0.1:2223". Where he comes from is
        /// his network: see NetworkOf.
        virtual void OnOpened(ClientId client, const std::string& address, const std::string& network) = 0;
        virtual void OnText(ClientId client, std::string text) = 0;
        /// Once for each client that was opened. Nothing reaches him any more.
        virtual void OnClosed(ClientId client) = 0;
        /// How much he does here. Of a network that has too many clients, the lowest go first.
        virtual int WorthOf(ClientId) const { return 0; }
    };

    /// Raises when the address is taken or a PEM file cannot be used. The handler is called from Start on.
    WebSocketServer(Settings settings, Handler& handler);
    /// Drops all clients without another call.
    ~WebSocketServer();

    int Port() const;
    void Start();
    /// When this returns, nothing runs any more.
    void Stop();

    /// From any thread.
    void Post(std::function<void()> work);
    void PostLater(std::chrono::milliseconds delay, std::function<void()> work);
    /// What is done for a client, when it is his turn. Dropped when he has gone.
    void Post(ClientId client, std::function<void()> work);

    void Send(ClientId client, std::string text);
    /// Says goodbye after what has been sent.
    void Close(ClientId client);

    struct Network;
    class Connection;

  private:
    std::shared_ptr<Network> _network;
};

}  // namespace Servers
