// Headers that many files include, compiled once for all of them; see cmake/Precompile.cmake.
#pragma once

#include <algorithm>
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/runtime/Event.h"
#include "engine/runtime/OrderedMap.h"
#include "engine/runtime/Task.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
