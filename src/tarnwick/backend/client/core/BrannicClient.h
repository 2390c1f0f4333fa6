#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/runtime/TaskScheduler.h"
#include "tarnwick/backend/client/auth/Credentials.h"
#include "tarnwick/backend/client/core/Guarded.h"
#include "tarnwick/backend/client/core/ServiceEvent.h"

namespace Vornhelm::RpcSupport {
class RpcConnection;
class RpcEventListener;
}  // namespace Vornhelm::RpcSupport

namespace Vornhelm::Brannic {

class ServiceBase;

enum class BrannicPlatform : std::int32_t { Unknown, Android, Ios };

/// The game's client for the backend. It owns the connection and the services, signs the player in, and
/// starts and stops the services around each session.
///
/// A lost connection is reported once. The client never reconnects by itself: the game calls ConnectAsync,
/// which uses the session token from the sign-in. Blocking work runs on worker threads.
class BrannicClient : public std::enable_shared_from_this<BrannicClient> {
  public:
    // One client for the game.

    /// Creates the client and its services. Throws BrannicClientException if there already is one.
    static void Init(std::string gameId, std::string gameVersion, BrannicPlatform platform);
    /// Throws BrannicClientException if there is none.
    static std::shared_ptr<BrannicClient> Instance();
    static bool IsInitialized();
    /// Closes the connection and forgets the client and its services. Work in progress fails soon after.
    static void Shutdown();

    /// Where pictures of players are stored. Set this before Init.
    static std::filesystem::path CachePath();
    static void SetCachePath(std::filesystem::path path);

    // The session.

    /// Signs in and starts the services. If there is a session token, the credential is not sent.
    Engine::Task<> AuthenticateAsync(std::shared_ptr<const ICredential> credential);
    /// Reconnects with the session token. The task fails with BrannicClientException if there is none.
    Engine::Task<> ConnectAsync();
    /// Forgets the session token and disconnects.
    Engine::Task<> LogoutAsync();

    /// Whether the connection is open and the services have started.
    bool IsConnected() const;
    bool HasSession() const { return !_sessionToken.Get().empty(); }
    /// Raised when an established session was lost, on a thread of the connection. Handlers must not wait for
    /// other threads.
    ServiceAction ConnectionFailed;

    Engine::Task<std::int64_t> GetServerTimeAsync();

    // For the services and for callers of remote services.

    const std::shared_ptr<RpcSupport::RpcConnection>& Connection() const { return _connection; }
    void AddEventListener(const std::shared_ptr<RpcSupport::RpcEventListener>& listener);
    void RemoveEventListener(const std::shared_ptr<RpcSupport::RpcEventListener>& listener);

    /// Runs blocking work on a worker thread.
    template <class Work>
    static auto RunAsync(Work work) {
        return Engine::RunOnPool(std::move(work));
    }
    /// Runs the action on the thread that last called AuthenticateAsync. Runs it immediately if that thread
    /// had no context, or after SetUseSynchronizationContext(false).
    void Post(std::function<void()> action);
    void SetUseSynchronizationContext(bool use) { _useSynchronizationContext = use; }

    // Settings.

    const std::string& GameId() const { return _gameId; }
    const std::string& GameVersion() const { return _gameVersion; }
    BrannicPlatform Platform() const { return _platform; }
    /// The hosts to try first and second. The port is always 2222.
    std::string PrimaryHost() const { return _primaryHost.Get(); }
    void SetPrimaryHost(std::string host) { _primaryHost.Set(std::move(host)); }
    std::string FallbackHost() const { return _fallbackHost.Get(); }
    void SetFallbackHost(std::string host) { _fallbackHost.Set(std::move(host)); }

    BrannicClient(std::string gameId, std::string gameVersion, BrannicPlatform platform);
    ~BrannicClient();

  private:
    void Connect();
    void SendCredential(const ICredential& credential);
    void Handshake();
    void StartServices();
    void StopServices();
    void OnConnectionFailedEvent();

    const std::string _gameId;
    const std::string _gameVersion;
    const BrannicPlatform _platform;
    const std::shared_ptr<RpcSupport::RpcConnection> _connection;
    std::vector<std::shared_ptr<ServiceBase>> _services;  // filled by Init, never changed afterwards

    Guarded<std::string> _primaryHost{"127.0.0.1"};
    Guarded<std::string> _fallbackHost{"127.0.0.1"};
    Guarded<std::string> _sessionToken;
    std::atomic<bool> _sessionEstablished = false;
    std::mutex _startingSession;  // one at a time
    Guarded<std::shared_ptr<Engine::SynchronizationContext>> _synchronizationContext;
    std::atomic<bool> _useSynchronizationContext = true;
};

}  // namespace Vornhelm::Brannic
