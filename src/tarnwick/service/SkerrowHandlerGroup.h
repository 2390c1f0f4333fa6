#pragma once

#include <optional>
#include <string>

#include "engine/data/Json.h"

namespace Vornhelm::Tarnwick {

/// Handles one group of the messages that the service pushes.
class SkerrowHandlerGroup {
  public:
    virtual ~SkerrowHandlerGroup() = default;
    /// `name` is the message's name within the group; `payload` is the whole message.
    virtual void Handle(const std::optional<std::string>& name, Engine::Json payload) {}
};

}  // namespace Vornhelm::Tarnwick
