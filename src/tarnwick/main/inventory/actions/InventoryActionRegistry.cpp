#include "tarnwick/main/inventory/actions/InventoryActionRegistry.h"

#include "tarnwick/main/inventory/actions/BuyAction.h"
#include "tarnwick/main/inventory/actions/CaseActions.h"
#include "tarnwick/main/inventory/actions/CraftAction.h"
#include "tarnwick/main/inventory/actions/EquipActions.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

const ActionList<InventoryAction>& InventoryActionRegistry::All() {
    static const auto& all = ActionList<InventoryAction>::Make<InspectAction, EquipAction, UnequipAction,
                                                               BuyAction, OpenAction, CraftAction>();
    return all;
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
