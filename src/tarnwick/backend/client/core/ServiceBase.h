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

/// A service of the backend client. The client calls the hooks around each session, in this order:
/// Load, RegisterListener, (the session) UnregisterListener, Reset. None of them runs on the main thread.
class ServiceBase : public std::enable_shared_from_this<ServiceBase> {
  public:
    virtual ~ServiceBase() = default;

    /// The client shuts down.
    virtual void Release() = 0;
    virtual void UnregisterListener();
    /// Fetches the initial data, beside the other services. A failure fails the session's start.
    virtual void Load() = 0;
    virtual void Reset() {}
    /// Every service has loaded; events flow after this.
    virtual void RegisterListener();

  protected:
    /// Proxies and listeners of the service are made on this connection.
    explicit ServiceBase(std::shared_ptr<RpcSupport::RpcConnection> connection)
        : _connection(std::move(connection)) {}

    const std::shared_ptr<RpcSupport::RpcConnection>& Connection() const { return _connection; }

    /// Has the listener hear the server's events in every session; for constructors. It may refer to the
    /// service: the connection is closed, and its threads have ended, before the service goes.
    void Listen(std::shared_ptr<RpcSupport::RpcEventListener> listener) {
        _listeners.push_back(std::move(listener));
    }

    /// Runs remote calls on a worker thread and returns the task at once. The service lives until it ends,
    /// also when the client shuts down meanwhile.
    template <class Work>
    auto RunAsync(Work work) {
        return Engine::RunOnPool(
            [self = shared_from_this(), work = std::move(work)]() mutable { return work(); });
    }

  private:
    const std::shared_ptr<RpcSupport::RpcConnection> _connection;
    std::vector<std::shared_ptr<RpcSupport::RpcEventListener>> _listeners;
};

/// A service that the whole game reaches: `FriendsClient::Instance()->GetFriends()`. There is one from the
/// client's Init to its Shutdown, otherwise null.
template <class T>
class ServiceSingleton : public ServiceBase {
  public:
    static std::shared_ptr<T> Instance() { return Slot().Get(); }

    /// The latest one made is the instance.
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
