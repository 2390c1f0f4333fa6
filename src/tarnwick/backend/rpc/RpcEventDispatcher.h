#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <vector>

#include "tarnwick/backend/rpc/RpcEventListener.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"

namespace Vornhelm::RpcSupport {

/// Keeps the events of one connection until they are delivered, and knows who listens to them.
class RpcEventDispatcher {
  public:
    void Enqueue(Protobuf::EventResponse event);
    /// Hands every queued event, oldest first, to all listeners that handle it.
    void DeliverQueued();
    /// Once delivery is switched off, no further event goes out; one that is being handled may still be.
    void SetEnabled(bool isEnabled);
    bool IsEnabled() const;

    /// Keeps the listener alive. One that is registered already stays as it is.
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
