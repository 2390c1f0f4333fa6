#pragma once

#include <string>

#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Returns the name that players read, built from the id's name: AKR12 "Pixel Camouflage", Case "Origin".
/// Cases, boxes, medals and the word for a knife are in the current language.
std::string ItemName(InventoryItemId id);

}  // namespace Vornhelm::Tarnwick::Main::Inventory
