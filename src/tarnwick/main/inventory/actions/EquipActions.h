#pragma once

#include "tarnwick/main/inventory/actions/InventoryAction.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Puts a skin on its weapon, or wears a badge. The service takes off what was there.
class EquipAction : public InventoryAction {
  public:
    InventoryActionKind Kind() const override { return InventoryActionKind::Equip; }
    std::optional<std::string> Title() const override;
    bool CanApplyToItem(const ItemRef& item) const override;
    void ApplyToItem(const ItemRef& item) const override;
};

class UnequipAction : public InventoryAction {
  public:
    InventoryActionKind Kind() const override { return InventoryActionKind::Unequip; }
    std::optional<std::string> Title() const override;
    bool CanApplyToItem(const ItemRef& item) const override;
    void ApplyToItem(const ItemRef& item) const override;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
