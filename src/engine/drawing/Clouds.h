#pragma once

#include "engine/drawing/Texture.h"

namespace Engine {

/// A sheet of fair-weather clouds, as seen from below: its alpha is how thick they are. It repeats.
const AssetRef<Texture>& CloudSheet();

}  // namespace Engine
