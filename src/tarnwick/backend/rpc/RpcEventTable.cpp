#include "tarnwick/backend/rpc/RpcEventTable.h"

#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::RpcSupport {

RpcEventTable::RpcEventTable(std::string listenerName) : _listenerName(std::move(listenerName)) {
    if (_listenerName.empty()) throw Engine::ArgumentError("a listener of server events needs a name");
}

void RpcEventTable::Add(const std::string& eventName, Handler handler) {
    if (!_handlers.emplace(eventName, std::move(handler)).second) {
        throw Engine::DuplicateKeyError(_listenerName + " handles the event " + eventName + " twice");
    }
}

bool RpcEventTable::Handles(const Protobuf::EventResponse& event) const {
    return event.listener() == _listenerName && _handlers.contains(event.eventname());
}

void RpcEventTable::Dispatch(const Protobuf::EventResponse& event) const {
    if (!Handles(event)) return;
    const Handler& handler = _handlers.find(event.eventname())->second;
    const std::string name = _listenerName + "." + event.eventname();
    if (event.arguments_size() != handler.parameterCount) {
        RpcLog::Error("the event " + name + " takes " + std::to_string(handler.parameterCount) +
                      " parameters, but came with " + std::to_string(event.arguments_size()));
        return;
    }
    try {
        handler.call(event.arguments());
    } catch (...) {
        RpcLog::Error("the event " + name + " failed: " + Engine::Describe(std::current_exception()));
    }
}

}  // namespace Vornhelm::RpcSupport
