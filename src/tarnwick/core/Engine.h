#pragma once

#include "engine/runtime/Event.h"
#include "engine/runtime/OrderedMap.h"
#include "engine/runtime/Task.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

/// The game uses the engine's names as its own. If both define the same name, the game's takes precedence.
namespace Vornhelm::Tarnwick {
using namespace Engine;
}
