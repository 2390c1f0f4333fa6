#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <vector>

#include "tarnwick/backend/rpc/RpcEventListener.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"

namespace Vornhelm::RpcSupport {

/// Queues the events of one connection, and delivers them to its listeners.
class RpcEventDispatcher {
  public:
    void Enqueue(Protobuf::EventResponse event);
    /// Delivers every queued event, oldest first, to all listeners that handle it.
    void DeliverQueued();
    /// After delivery is switched off, only the event that is being delivered may still reach handlers.
    void SetEnabled(bool isEnabled);
    bool IsEnabled() const;

    /// Keeps the listener alive. Only logs an error if it is already registered.
    void AddListener(std::shared_ptr<RpcEventListener> listener, RpcEventTable table);
    void RemoveListener(const RpcEventListener* listener);

  private:
    struct Registration {
        std::shared_ptr<RpcEventListener> listener;
        RpcEventTable table;
    };
    using Registrations = std::vector<std::shared_ptr<const Registration>>;

    void Deliver(const Protobuf::EventResponse& event);

    mutable std::mutex _mutex;
    bool _isEnabled = true;
    std::deque<Protobuf::EventResponse> _queue;
    Registrations _registrations;
};

}  // namespace Vornhelm::RpcSupport
