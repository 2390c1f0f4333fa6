#include "tarnwick/main/inventory/InventoryTabBar.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InventoryTabBar, _inventoryButton, _shopButton)

}  // namespace Vornhelm::Tarnwick::Main::Inventory
