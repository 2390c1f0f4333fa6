#pragma once

#include "tarnwick/main/inventory/actions/InventoryAction.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Opens the craft screen for a skin. The rarest skins cannot be crafted into better ones.
class CraftAction : public InventoryAction {
  public:
    InventoryActionKind Kind() const override { return InventoryActionKind::Craft; }
    std::optional<std::string> Title() const override;
    bool CanApplyToItem(const ItemRef& item) const override;
    void ApplyToItem(const ItemRef& item) const override;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
