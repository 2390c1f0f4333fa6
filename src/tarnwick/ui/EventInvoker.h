#pragma once

#include "engine/runtime/Journal.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Raises an event so that a handler that fails does not keep the others from being called.
class EventInvoker {
  public:
    template <class Sender, class... Args, class... Given>
    static void Invoke(const Event<Sender, Args...>& event, const std::type_identity_t<Sender>& sender,
                       const Given&... arguments) {
        for (const auto& handler : event.Handlers()) {
            Guard("a handler of an event", [&] { handler(sender, arguments...); });
        }
    }
};

}  // namespace Vornhelm::Tarnwick
