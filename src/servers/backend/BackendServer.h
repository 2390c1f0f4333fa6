#pragma once

#include <atomic>
#include <list>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/runtime/TcpSocket.h"
#include "realtime/sharing/Gate.h"
#include "realtime/sharing/Networks.h"
#include "realtime/sharing/TurnQueue.h"

namespace Servers {

class BackendClient;
class Store;

/// The backend: answers the game's remote calls from the players' store, for as long as this object lives.
///
/// The protocol is unencrypted but carries passwords. Beyond this machine, only use it in trusted networks.
class BackendServer {
  public:
    struct Settings {
        std::string host = "127.0.0.1";
        int port = 2222;  // 0 picks a free port
        /// Refuses every call with an error that tells the game why.
        bool isClosedForMaintenance = false;
    };

    BackendServer(Store& store, Settings settings);
    ~BackendServer();

    int Port() const { return _listener.Port(); }
    int ClientCount() const { return _clientCount; }

  private:
    struct Connection;

    void Run();
    /// Makes room for a new connection, if its network may have one.
    bool EnsureClientSlot(const std::string& network);
    void Serve(Connection& connection);
    /// Returns the frame with the answer to a call, or nullopt if the data is not a call.
    std::optional<std::string> Answer(BackendClient& client, const std::string& call);
    void CloseSurplusOf(const Connection& newest);
    void JoinEnded();

    Store& _store;
    const Settings _settings;
    Engine::TcpListener _listener;
    std::mutex _mutex;
    std::list<Connection> _connections;  // oldest first
    std::atomic<int> _clientCount = 0;
    std::uint64_t _lastConnection = 0;
    Realtime::Gate _gate;
    /// A call of 1 MB can need fifty times as much memory while it is processed, so only a few run at a time.
    Realtime::TurnQueue _calls{8};
    std::thread _thread;
};

}  // namespace Servers
