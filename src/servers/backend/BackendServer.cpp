#include "servers/backend/BackendServer.h"

#include <chrono>

#include "engine/runtime/Journal.h"
#include "servers/backend/BackendClient.h"
#include "tarnwick/backend/rpc/Rpc.pb.h"
#include "tarnwick/backend/rpc/RpcFraming.h"

namespace Servers {

namespace {

namespace Rpc = Vornhelm::RpcSupport;
using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

/// A client sends a heartbeat every ten seconds.
constexpr auto LongestSilence = 30s;
constexpr auto TimeToSignIn = 30s;
constexpr int LargestFrame = 1 << 20;
constexpr int LargestFrameBeforeSignIn = 64 << 10;
constexpr auto TimePerCall = 20ms;  // in the long run; a second's worth may come at once
constexpr int ConnectionsPerAccount = 4;
constexpr int Connections = 500;
constexpr int ClosedForMaintenance = 9999;

}  // namespace

struct BackendServer::Connection {
    std::unique_ptr<Engine::TcpSocket> socket;
    std::thread thread;
    std::atomic<AccountId> account = 0;
    std::atomic<bool> hasEnded = false;
    Clock::time_point opened = Clock::now();

    /// The next payload; none when the client has gone or broken a rule.
    std::optional<std::string> ReadFrame();
    bool Read(char* target, size_t size);
    void Write(const std::string& payload) {
        const std::string frame = Rpc::FrameBytes(payload);
        socket->Write(frame.data(), frame.size());
    }
};

bool BackendServer::Connection::Read(char* target, size_t size) {
    while (size > 0) {
        const size_t count = socket->Read(target, size);
        if (count == 0 || (!account && Clock::now() - opened > TimeToSignIn)) return false;
        target += count;
        size -= count;
    }
    return true;
}

std::optional<std::string> BackendServer::Connection::ReadFrame() {
    char header[Rpc::FrameHeaderSize];
    if (!Read(header, sizeof(header))) return std::nullopt;
    const std::int32_t length = Rpc::FrameLength(header);
    if (length < 0 || length > (account ? LargestFrame : LargestFrameBeforeSignIn)) return std::nullopt;
    std::string payload(size_t(length), 0);
    if (!Read(payload.data(), payload.size())) return std::nullopt;
    return payload;
}

BackendServer::BackendServer(Store& store, Settings settings)
    : _store(store),
      _settings(std::move(settings)),
      _listener(_settings.host, _settings.port),
      _thread([this] { Run(); }) {}

BackendServer::~BackendServer() {
    _listener.Close();
    _thread.join();
    {
        std::lock_guard lock(_mutex);
        for (Connection& connection : _connections) connection.socket->Close();
    }
    for (Connection& connection : _connections) connection.thread.join();
}

void BackendServer::Run() {
    while (auto socket = _listener.Accept()) {
        JoinEnded();
        std::lock_guard lock(_mutex);
        if (_connections.size() >= Connections) continue;
        Connection& connection = _connections.emplace_back();
        connection.socket = std::move(socket);
        connection.socket->SetTimeLimit(LongestSilence);
        ++_clientCount;
        connection.thread = std::thread([this, &connection] {
            try {
                Serve(connection);
            } catch (const Engine::SocketError&) {  // the client has gone
            } catch (...) {
                Engine::Journal::Record(std::current_exception(), "a client of the backend");
            }
            connection.socket->Close();
            --_clientCount;
            connection.hasEnded = true;
        });
    }
}

void BackendServer::JoinEnded() {
    std::lock_guard lock(_mutex);
    std::erase_if(_connections, [](Connection& connection) {
        if (!connection.hasEnded) return false;
        connection.thread.join();
        return true;
    });
}

void BackendServer::Serve(Connection& connection) {
    BackendClient client(_store);
    auto free = Clock::now();  // when the calls so far are paid for
    while (const auto payload = connection.ReadFrame()) {
        if (payload->size() < Rpc::SmallestMessage) {
            connection.Write(std::string(1, 1));
            continue;
        }
        free = std::max(free, Clock::now() - 1s) + TimePerCall;
        std::this_thread::sleep_until(free);

        Rpc::Protobuf::RpcRequest request;
        if (!request.ParseFromString(*payload)) return;
        Rpc::Protobuf::RpcFrame frame;
        if (_settings.isClosedForMaintenance) {
            frame.mutable_response()->set_id(request.id());
            frame.mutable_response()->mutable_error()->set_code(ClosedForMaintenance);
        } else {
            *frame.mutable_response() = client.Answer(request);
        }
        if (connection.account != client.GetAccount()) {
            connection.account = client.GetAccount();
            CloseSurplusOf(connection);
        }
        connection.Write(frame.SerializeAsString());
    }
}

/// Closes the oldest connections of the account when it has too many: they are those that broke unnoticed.
void BackendServer::CloseSurplusOf(const Connection& newest) {
    std::lock_guard lock(_mutex);
    int count = 0;
    for (auto connection = _connections.rbegin(); connection != _connections.rend(); ++connection) {
        if (connection->account != newest.account || connection->hasEnded) continue;
        if (++count > ConnectionsPerAccount && &*connection != &newest) connection->socket->Close();
    }
}

}  // namespace Servers
