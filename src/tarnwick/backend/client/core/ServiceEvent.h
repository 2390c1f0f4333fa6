#pragma once

#include <algorithm>
#include <mutex>
#include <vector>

#include "engine/runtime/Event.h"
#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::Brannic {

/// An event of a backend service or of the player service. It is raised on the thread that made the change.
/// For the backend, this is hardly ever the main one, so a handler that touches the scene posts to the main
/// thread, and never waits for it.
///
/// A handler is in the list at most once. If one throws, its error is logged, and the others still run.
template <class... Arguments>
class BasicServiceEvent {
  public:
    using Handler = Engine::Action<Arguments...>;

    BasicServiceEvent() = default;
    BasicServiceEvent(const BasicServiceEvent&) = delete;

    void Add(Handler handler) {
        std::lock_guard lock(_mutex);
        std::erase_if(_handlers, [](const Handler& present) { return present.IsGone(); });
        if (std::ranges::find(_handlers, handler) != _handlers.end()) {
            RpcSupport::RpcLog::Error("a handler was added to the same event twice");
            return;
        }
        _handlers.push_back(std::move(handler));
    }
    template <class Owner, class Operation>
    void Add(Owner* owner, Operation operation) {
        Add(Handler(owner, operation));
    }

    void Remove(const Handler& handler) {
        std::lock_guard lock(_mutex);
        const auto found = std::ranges::find(_handlers, handler);
        if (found != _handlers.end()) _handlers.erase(found);
    }
    template <class Owner, class Operation>
    void Remove(Owner* owner, Operation operation) {
        Remove(Handler(owner, operation));
    }

    /// Calls the handlers that are in the list at this moment.
    void Invoke(Arguments... arguments) const {
        std::vector<Handler> handlers;
        {
            std::lock_guard lock(_mutex);
            handlers = _handlers;
        }
        for (const Handler& handler : handlers) {
            try {
                handler(arguments...);
            } catch (...) {
                RpcSupport::RpcLog::Error("an event handler failed: " +
                                          Engine::Describe(std::current_exception()));
            }
        }
    }

  private:
    mutable std::mutex _mutex;
    std::vector<Handler> _handlers;
};

/// With one argument: `ServiceEvent<std::string>` calls `void OnName(const std::string&)`.
template <class T>
using ServiceEvent = BasicServiceEvent<const T&>;
using ServiceAction = BasicServiceEvent<>;

}  // namespace Vornhelm::Brannic
