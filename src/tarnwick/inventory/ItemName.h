#pragma once

#include <string>

#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The name that players read, built from the id's: AKR12 "Pixel Camouflage", Case "Origin". Cases and medals
/// have it in the language of the moment.
std::string ItemName(InventoryItemId id);

}  // namespace Vornhelm::Tarnwick::Main::Inventory
