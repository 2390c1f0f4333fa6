#include "tarnwick/backend/rpc/RpcEventDispatcher.h"

#include <algorithm>

#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::RpcSupport {

void RpcEventDispatcher::Enqueue(Protobuf::EventResponse event) {
    std::lock_guard lock(_mutex);
    _queue.push_back(std::move(event));
}

void RpcEventDispatcher::DeliverQueued() {
    while (true) {
        Protobuf::EventResponse event;
        {
            std::lock_guard lock(_mutex);
            if (!_isEnabled || _queue.empty()) return;
            event = std::move(_queue.front());
            _queue.pop_front();
        }
        if (RpcLog::DebugEnabled) RpcLog::Debug("delivering " + event.listener() + "." + event.eventname());
        Deliver(event);
    }
}

void RpcEventDispatcher::SetEnabled(bool isEnabled) {
    std::lock_guard lock(_mutex);
    _isEnabled = isEnabled;
}

bool RpcEventDispatcher::IsEnabled() const {
    std::lock_guard lock(_mutex);
    return _isEnabled;
}

void RpcEventDispatcher::Deliver(const Protobuf::EventResponse& event) {
    Registrations registrations;
    {
        std::lock_guard lock(_mutex);
        registrations = _registrations;
    }
    for (const auto& registration : registrations) registration->table.Dispatch(event);
}

void RpcEventDispatcher::AddListener(std::shared_ptr<RpcEventListener> listener, RpcEventTable table) {
    std::lock_guard lock(_mutex);
    for (const auto& registration : _registrations) {
        if (registration->listener == listener) {
            const RpcEventListener& known = *listener;
            RpcLog::Error(Engine::NameOf(typeid(known)) + " already listens to server events");
            return;
        }
    }
    _registrations.push_back(std::make_shared<Registration>(std::move(listener), std::move(table)));
}

void RpcEventDispatcher::RemoveListener(const RpcEventListener* listener) {
    std::lock_guard lock(_mutex);
    std::erase_if(_registrations,
                  [&](const auto& registration) { return registration->listener.get() == listener; });
}

}  // namespace Vornhelm::RpcSupport
