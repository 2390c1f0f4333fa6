#include "tarnwick/main/inventory/InventoryController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InventoryController)

}  // namespace Vornhelm::Tarnwick::Main::Inventory
