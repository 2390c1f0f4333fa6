#pragma once

#include <memory>

#include "tarnwick/core/Engine.h"
#include "tarnwick/service/SkerrowHandlerGroup.h"

namespace Vornhelm::Tarnwick {

using HandlerGroups = OrderedMap<std::string, std::shared_ptr<SkerrowHandlerGroup>>;

/// Returns all handler groups, by the keys that messages use for them.
HandlerGroups CreateHandlerGroups();

}  // namespace Vornhelm::Tarnwick
