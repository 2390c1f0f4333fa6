#pragma once

#include "engine/data/PreferenceStore.h"

namespace Vornhelm::Tarnwick {

/// What the game stores on this device, in one file of the data folder.
Engine::PreferenceStore& Preferences();

}  // namespace Vornhelm::Tarnwick
