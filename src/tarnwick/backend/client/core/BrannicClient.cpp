#include "tarnwick/backend/client/core/BrannicClient.h"

#include "tarnwick/backend/client/core/BrannicClientException.h"
#include "tarnwick/backend/client/core/ErrorCodes.h"
#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/core/Services.h"
#include "tarnwick/backend/client/remote/BrannicRemoteService.h"
#include "tarnwick/backend/client/remote/FacebookAuthRemoteService.h"
#include "tarnwick/backend/client/remote/GameCenterAuthRemoteService.h"
#include "tarnwick/backend/client/remote/GoogleAuthRemoteService.h"
#include "tarnwick/backend/client/remote/HandshakeRemoteService.h"
#include "tarnwick/backend/client/remote/TestAuthRemoteService.h"
#include "tarnwick/backend/client/services/AvatarCache.h"
#include "tarnwick/backend/rpc/RpcConnection.h"

namespace Vornhelm::Brannic {

using RpcSupport::RpcConnectionState;
using RpcSupport::RpcLog;

namespace {

constexpr int Port = 2222;
constexpr std::chrono::minutes CallTimeout{2};

// Never destroyed, because threads may still ask for them while the process ends.
Guarded<std::shared_ptr<BrannicClient>>& CurrentClient() {
    static auto& client = *new Guarded<std::shared_ptr<BrannicClient>>;
    return client;
}
Guarded<std::filesystem::path>& CurrentCachePath() {
    static auto& path = *new Guarded<std::filesystem::path>(std::filesystem::temp_directory_path());
    return path;
}

/// Keeps server events in their queue until the end of the block, even if it throws.
class EventPause {
  public:
    explicit EventPause(RpcSupport::RpcConnection& connection) : _connection(connection) {
        _connection.SetEventsEnabled(false);
    }
    ~EventPause() { _connection.SetEventsEnabled(true); }

  private:
    RpcSupport::RpcConnection& _connection;
};

}  // namespace

// --- One client for the game ---

void BrannicClient::Init(std::string gameId, std::string gameVersion, BrannicPlatform platform) {
    auto client = std::make_shared<BrannicClient>(std::move(gameId), std::move(gameVersion), platform);
    CurrentClient().Change([&](std::shared_ptr<BrannicClient>& current) {
        if (current) throw BrannicClientException("the backend client already exists");
        current = client;
    });
    AvatarCache::SetInstance(std::make_shared<AvatarCache>(CachePath(), client->_connection));
    client->_services = CreateServices(client->_connection);
}

std::shared_ptr<BrannicClient> BrannicClient::Instance() {
    auto client = CurrentClient().Get();
    if (!client) throw BrannicClientException("the backend client has not been initialised");
    return client;
}

bool BrannicClient::IsInitialized() {
    return CurrentClient().Get() != nullptr;
}

void BrannicClient::Shutdown() {
    const auto client = CurrentClient().Get();
    if (!client) return;
    client->_connection->Close();
    for (const auto& service : client->_services) service->Release();
    AvatarCache::SetInstance(nullptr);
    CurrentClient().Set(nullptr);
}

std::filesystem::path BrannicClient::CachePath() {
    return CurrentCachePath().Get();
}
void BrannicClient::SetCachePath(std::filesystem::path path) {
    CurrentCachePath().Set(std::move(path));
}

BrannicClient::BrannicClient(std::string gameId, std::string gameVersion, BrannicPlatform platform)
    : _gameId(std::move(gameId)),
      _gameVersion(std::move(gameVersion)),
      _platform(platform),
      _connection(std::make_shared<RpcSupport::RpcConnection>(BackendErrorKinds())) {
    _connection->SetCallTimeout(CallTimeout);
    _connection->ConnectionFailed.Add([this] { OnConnectionFailedEvent(); });
}

BrannicClient::~BrannicClient() {
    _connection->ConnectionFailed.Clear();
    _connection->Close();  // waits for a handler that is still running
}

// --- The session ---

Engine::Task<> BrannicClient::AuthenticateAsync(std::shared_ptr<const ICredential> credential) {
    if (!credential) throw Engine::ArgumentNullError("credential");
    _synchronizationContext.Set(Engine::SynchronizationContext::Current());
    return RunAsync([self = shared_from_this(), credential = std::move(credential)] {
        const std::lock_guard lock(self->_startingSession);
        self->Connect();
        if (!self->HasSession()) self->SendCredential(*credential);
        self->Handshake();
    });
}

Engine::Task<> BrannicClient::ConnectAsync() {
    return RunAsync([self = shared_from_this()] {
        const std::lock_guard lock(self->_startingSession);
        if (!self->HasSession()) throw BrannicClientException("there is no session to resume");
        if (self->IsConnected()) return;  // another call may have connected in the meantime
        self->Connect();
        self->Handshake();
    });
}

Engine::Task<> BrannicClient::LogoutAsync() {
    return RunAsync([self = shared_from_this()] {
        self->_sessionToken.Set({});
        self->_connection->Disconnect();
        self->StopServices();
        self->_sessionEstablished = false;
        RpcLog::Debug("logged out");
    });
}

Engine::Task<std::int64_t> BrannicClient::GetServerTimeAsync() {
    return RunAsync(
        [self = shared_from_this()] { return BrannicRemoteService(self->_connection).SystemTime(); });
}

bool BrannicClient::IsConnected() const {
    return _connection->State() == RpcConnectionState::Connected && _sessionEstablished;
}

void BrannicClient::Connect() {
    try {
        _connection->Connect(PrimaryHost(), Port);
    } catch (const RpcSupport::RpcConnectionException&) {
        if (FallbackHost() == PrimaryHost()) throw;  // a second attempt would only take as long again
        _connection->Connect(FallbackHost(), Port);
    }
}

void BrannicClient::SendCredential(const ICredential& credential) {
    const auto platform = Protobuf::Platform(_platform);
    std::string token;
    if (const auto* google = dynamic_cast<const GoogleCredential*>(&credential)) {
        token = GoogleAuthRemoteService(_connection).Auth(_gameId, _gameVersion, platform, google->AuthCode);
    } else if (const auto* center = dynamic_cast<const GameCenterCredential*>(&credential)) {
        token = GameCenterAuthRemoteService(_connection)
                    .Auth(_gameId, _gameVersion, platform, center->PlayerId, center->BundleId,
                          center->PublicKeyUrl, center->Signature, center->Salt, center->Timestamp,
                          center->PlayerName);
    } else if (const auto* facebook = dynamic_cast<const FacebookCredential*>(&credential)) {
        token = FacebookAuthRemoteService(_connection).Auth(_gameId, _gameVersion, platform, facebook->Token);
    } else if (const auto* plain = dynamic_cast<const TokenCredential*>(&credential)) {
        token = TestAuthRemoteService(_connection).Auth(_gameId, _gameVersion, platform, plain->Token);
    }
    _sessionToken.Set(std::move(token));
}

void BrannicClient::Handshake() {
    try {
        HandshakeRemoteService(_connection).Handshake(_sessionToken.Get());
    } catch (const RpcSupport::RpcException&) {
        // The server may no longer accept this token. Keeping it would then prevent every new sign-in.
        _sessionToken.Set({});
        throw;
    }
    StartServices();
    _sessionEstablished = true;
    // If the connection was lost during the start, there was no session yet whose loss could be reported, so
    // this task reports it.
    if (_connection->State() != RpcConnectionState::Connected && _sessionEstablished.exchange(false)) {
        throw RpcSupport::RpcConnectionException("the connection was lost while the session started");
    }
    RpcLog::Debug("the session has started");
}

void BrannicClient::StartServices() {
    const EventPause pause(*_connection);
    std::vector<Engine::AnyTask> loads;
    for (const auto& service : _services) loads.push_back(RunAsync([service] { service->Load(); }));
    try {
        Engine::WhenAll(std::move(loads)).Wait();
    } catch (const Engine::AggregateError& error) {
        std::rethrow_exception(error.Errors().front());
    }
    for (const auto& service : _services) service->RegisterListener();
}

void BrannicClient::StopServices() {
    const EventPause pause(*_connection);
    for (const auto& service : _services) service->UnregisterListener();
    for (const auto& service : _services) service->Reset();
}

void BrannicClient::OnConnectionFailedEvent() {
    RpcLog::Debug("the connection to the backend was lost");
    StopServices();
    if (_sessionEstablished.exchange(false)) ConnectionFailed.Invoke();
}

// --- For the services and for callers of remote services ---

void BrannicClient::AddEventListener(const std::shared_ptr<RpcSupport::RpcEventListener>& listener) {
    _connection->RegisterListener(listener);
}
void BrannicClient::RemoveEventListener(const std::shared_ptr<RpcSupport::RpcEventListener>& listener) {
    _connection->UnregisterListener(listener);
}

void BrannicClient::Post(std::function<void()> action) {
    if (!action) throw Engine::ArgumentNullError("action");
    const auto context = _useSynchronizationContext ? _synchronizationContext.Get() : nullptr;
    if (context) {
        context->Post(std::move(action));
    } else {
        action();
    }
}

}  // namespace Vornhelm::Brannic
