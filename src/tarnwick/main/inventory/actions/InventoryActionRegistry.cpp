#include "tarnwick/main/inventory/actions/InventoryActionRegistry.h"

#include "tarnwick/core/Log.h"
#include "tarnwick/main/inventory/actions/BuyAction.h"
#include "tarnwick/main/inventory/actions/CaseActions.h"
#include "tarnwick/main/inventory/actions/CraftAction.h"
#include "tarnwick/main/inventory/actions/EquipActions.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

const InventoryActionRegistry::Actions& InventoryActionRegistry::All() {
    static const Actions& all = *[] {
        auto* const actions = new Actions;  // lives as long as the process
        Register(*actions, std::make_unique<InspectAction>());
        Register(*actions, std::make_unique<EquipAction>());
        Register(*actions, std::make_unique<UnequipAction>());
        Register(*actions, std::make_unique<BuyAction>());
        Register(*actions, std::make_unique<OpenAction>());
        Register(*actions, std::make_unique<CraftAction>());
        return actions;
    }();
    return all;
}

void InventoryActionRegistry::Register(Actions& actions, std::unique_ptr<const InventoryAction> action) {
    if (action->Title().value_or("").empty()) {
        Log::Of<InventoryActionRegistry>().Error(Format("the action {0} has no title", action->Kind()));
        return;
    }
    actions.push_back(std::move(action));
}

const InventoryAction& InventoryActionRegistry::Get(InventoryActionKind kind) {
    for (const auto& action : All()) {
        if (action->Kind() == kind) return *action;
    }
    throw InvalidOperationError(Format("there is no action {0}", kind));
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
