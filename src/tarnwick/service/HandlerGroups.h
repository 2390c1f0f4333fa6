#pragma once

#include <memory>

#include "tarnwick/core/Engine.h"
#include "tarnwick/service/SkerrowHandlerGroup.h"

namespace Vornhelm::Tarnwick {

using HandlerGroups = OrderedMap<std::string, std::shared_ptr<SkerrowHandlerGroup>>;

/// One of each, under the key by which messages name it.
HandlerGroups CreateHandlerGroups();

}  // namespace Vornhelm::Tarnwick
