#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/runtime/TaskScheduler.h"
#include "tarnwick/backend/client/core/Guarded.h"
#include "tarnwick/backend/client/core/ServiceEvent.h"

namespace Vornhelm::RpcSupport {
class RpcConnection;
class RpcEventListener;
}  // namespace Vornhelm::RpcSupport

namespace Vornhelm::Brannic {

/// A service of the backend client. When a session starts, the client calls Load and RegisterListener; after
/// a logout or a lost connection, UnregisterListener and Reset. None of these four runs on the main thread.
class ServiceBase : public std::enable_shared_from_this<ServiceBase> {
  public:
    virtual ~ServiceBase() = default;

    /// Called when the client shuts down.
    virtual void Release() = 0;
    virtual void UnregisterListener();
    /// Fetches the initial data, in parallel with the other services. If it fails, the session does not
    /// start.
    virtual void Load() = 0;
    virtual void Reset() {}
    /// Called when every service has loaded. Events are delivered from then on.
    virtual void RegisterListener();

  protected:
    /// The service makes its calls and receives its events on this connection.
    explicit ServiceBase(std::shared_ptr<RpcSupport::RpcConnection> connection)
        : _connection(std::move(connection)) {}

    const std::shared_ptr<RpcSupport::RpcConnection>& Connection() const { return _connection; }

    /// Makes the listener receive the server's events in every session; for constructors. The listener may
    /// refer to the service: before the service is destroyed, the connection is closed and its threads have
    /// ended.
    void Listen(std::shared_ptr<RpcSupport::RpcEventListener> listener) {
        _listeners.push_back(std::move(listener));
    }

    /// Runs remote calls on a worker thread and returns the task immediately. The service lives until the
    /// task ends, even if the client shuts down in the meantime.
    template <class Work>
    auto RunAsync(Work work) {
        return Engine::RunOnPool(
            [self = shared_from_this(), work = std::move(work)]() mutable { return work(); });
    }

  private:
    const std::shared_ptr<RpcSupport::RpcConnection> _connection;
    std::vector<std::shared_ptr<RpcSupport::RpcEventListener>> _listeners;
};

/// A service that the whole game can reach: `FriendsClient::Instance()->GetFriends()`. It exists from the
/// client's Init to its Shutdown; otherwise, the instance is null.
template <class T>
class ServiceSingleton : public ServiceBase {
  public:
    static std::shared_ptr<T> Instance() { return Slot().Get(); }

    /// The latest one created is the instance.
    static std::shared_ptr<T> Create(const std::shared_ptr<RpcSupport::RpcConnection>& connection) {
        auto service = std::make_shared<T>(connection);
        Slot().Set(service);
        return service;
    }

    void Release() override { Slot().Set(nullptr); }

  protected:
    using ServiceBase::ServiceBase;

  private:
    static Guarded<std::shared_ptr<T>>& Slot() {
        static auto& slot = *new Guarded<std::shared_ptr<T>>;  // threads may still ask while the process ends
        return slot;
    }
};

}  // namespace Vornhelm::Brannic
