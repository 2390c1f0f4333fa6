#pragma once

#include "engine/runtime/Event.h"
#include "engine/runtime/OrderedMap.h"
#include "engine/runtime/Task.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

/// The game speaks the engine's names as its own. Where both have a name, the game's own comes first.
namespace Vornhelm::Tarnwick {
using namespace Engine;
}
