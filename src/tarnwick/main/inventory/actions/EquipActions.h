#pragma once

#include "tarnwick/main/inventory/actions/InventoryAction.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Equips a skin or a badge. The service unequips the previous one.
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
