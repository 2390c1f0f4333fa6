#pragma once

#include "tarnwick/main/inventory/actions/InventoryAction.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Asks how many of a case or box the player wants to buy.
class BuyAction : public InventoryAction {
  public:
    InventoryActionKind Kind() const override { return InventoryActionKind::Buy; }
    std::optional<std::string> Title() const override;
    bool CanApplyToDefinition(const DefinitionRef& definition) const override {
        return !definition->BuyPrices.empty();
    }
    void ApplyToDefinition(const DefinitionRef& definition) const override;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
