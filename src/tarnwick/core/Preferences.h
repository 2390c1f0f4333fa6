#pragma once

#include "engine/data/PreferenceStore.h"

namespace Vornhelm::Tarnwick {

/// Settings, avatars and other things that the game keeps on this device, in one file of the data folder.
Engine::PreferenceStore& Preferences();

}  // namespace Vornhelm::Tarnwick
