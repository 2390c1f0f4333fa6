#pragma once

#include <memory>

#include "tarnwick/core/Engine.h"
#include "tarnwick/service/SkerrowHandlerGroup.h"

namespace Vornhelm::Tarnwick {

using HandlerGroups = OrderedMap<std::string, std::shared_ptr<SkerrowHandlerGroup>>;

/// Returns one of each, by the key that messages use for it.
HandlerGroups CreateHandlerGroups();

}  // namespace Vornhelm::Tarnwick
