#include "servers/backend/BackendServer.h"

#include <google/protobuf/stubs/logging.h>

#include <chrono>
#include <future>

#include "engine/runtime/Journal.h"
#include "protocol/backend/Rpc.pb.h"
#include "protocol/backend/RpcFraming.h"
#include "servers/backend/BackendClient.h"

namespace Servers {

namespace {

namespace Rpc = Vornhelm::RpcSupport;
using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

/// Clients send a heartbeat every ten seconds.
constexpr auto LongestSilence = 30s;
constexpr auto TimeToSignIn = 30s;
constexpr int LargestFrame = 1 << 20;
constexpr int LargestFrameBeforeSignIn = 64 << 10;
constexpr int CallRate = 50;  // per second, and as many at once
constexpr int ConnectionsPerAccount = 4;
constexpr int Connections = 500;
constexpr int ClosedForMaintenance = 9999;

}  // namespace

struct BackendServer::Connection {
    std::unique_ptr<Engine::TcpSocket> socket;
    Realtime::Guest guest;
    std::thread thread;
    std::atomic<AccountId> account = 0;
    std::atomic<bool> hasEnded = false;
    Clock::time_point opened = Clock::now();

    /// Returns the next payload, or nullopt if the client has disconnected or broken a rule.
    std::optional<std::string> ReadFrame();
    bool Read(char* target, size_t size);
    void Write(const std::string& frame) { socket->Write(frame.data(), frame.size()); }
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
      _gate(_listener.Handle(), Realtime::Gate::Kind::Stream, Connections),
      _thread([this] { Run(); }) {
    // Otherwise a log line for each malformed message from a client would fill the disk.
    google::protobuf::SetLogHandler(nullptr);
}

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
        const std::string network = Realtime::NetworkOf(socket->PeerAddress());
        // Reject endless connection attempts immediately, so that nobody waits behind them.
        if (!_gate.Admits(network)) continue;
        JoinEnded();
        std::lock_guard lock(_mutex);
        if (!EnsureClientSlot(network)) continue;
        Connection& connection = _connections.emplace_back();
        connection.guest = {network, ++_lastConnection};
        connection.socket = std::move(socket);
        connection.socket->SetTimeLimit(LongestSilence);
        ++_clientCount;
        const auto serve = [this, &connection] {
            try {
                Serve(connection);
            } catch (const Engine::SocketError&) {  // the client has disconnected or fallen silent
            } catch (...) {
                Engine::Journal::Record(std::current_exception(), "a client of the backend");
            }
            connection.socket->Close();
            --_clientCount;
            connection.hasEnded = true;
        };
        // The system limits the number of threads. If there is none left, drop the new client and keep the
        // others.
        if (!Engine::Guard("a new client of the backend", [&] { connection.thread = std::thread(serve); })) {
            --_clientCount;
            _connections.pop_back();
        }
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

bool BackendServer::EnsureClientSlot(const std::string& network) {
    Realtime::Holders<Connection> holders;
    for (Connection& connection : _connections) {
        if (connection.socket->IsConnected())
            holders.Add(connection, {connection.guest.network, connection.account ? 1 : 0});
    }
    if (holders.Total() < Connections) return true;
    Connection* const surplus = holders.TakeSurplus(network);
    if (surplus) surplus->socket->Close();
    return surplus;
}

void BackendServer::Serve(Connection& connection) {
    BackendClient client(_store, connection.guest.network);
    Engine::RateLimit pace(CallRate, CallRate);
    int refusedLogins = 0;
    while (const auto call = connection.ReadFrame()) {
        if (call->size() < Rpc::SmallestMessage) {
            connection.Write(Rpc::FrameBytes(std::string(1, 1)));
            continue;
        }
        while (!pace.Take(Engine::SteadyTime())) std::this_thread::sleep_for(10ms);
        const auto work = std::make_shared<std::packaged_task<std::optional<std::string>()>>(
            [&] { return Answer(client, *call); });
        _calls.Add(connection.guest, [work] { (*work)(); });
        const std::optional<std::string> answer = work->get_future().get();
        if (!answer) return;
        if (client.RefusedLogins() > refusedLogins) {
            refusedLogins = client.RefusedLogins();
            std::this_thread::sleep_for(AccountTable::PauseAfterRefusal);
        }
        if (connection.account != client.GetAccount()) {
            connection.account = client.GetAccount();
            CloseSurplusOf(connection);
        }
        connection.Write(*answer);
        if (refusedLogins >= AccountTable::MaxRefusals) return;
    }
}

std::optional<std::string> BackendServer::Answer(BackendClient& client, const std::string& call) {
    Rpc::Protobuf::RpcRequest request;
    if (!request.ParseFromString(call)) return std::nullopt;
    Rpc::Protobuf::RpcFrame frame;
    if (_settings.isClosedForMaintenance) {
        frame.mutable_response()->set_id(request.id());
        frame.mutable_response()->mutable_error()->set_code(ClosedForMaintenance);
    } else {
        *frame.mutable_response() = client.Answer(request);
    }
    return Rpc::FrameBytes(frame.SerializeAsString());
}

/// Closes the account's oldest connections if it has too many: they have most likely broken unnoticed.
void BackendServer::CloseSurplusOf(const Connection& newest) {
    std::lock_guard lock(_mutex);
    int count = 0;
    for (auto connection = _connections.rbegin(); connection != _connections.rend(); ++connection) {
        if (connection->account != newest.account || connection->hasEnded) continue;
        if (++count > ConnectionsPerAccount && &*connection != &newest) connection->socket->Close();
    }
}

}  // namespace Servers
