#pragma once

#include "engine/drawing/Texture.h"

namespace Engine {

/// Returns a repeating texture of fair-weather clouds as seen from below. Its alpha is their thickness.
const AssetRef<Texture>& CloudSheet();

}  // namespace Engine
