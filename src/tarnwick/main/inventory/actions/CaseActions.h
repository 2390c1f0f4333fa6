#pragma once

#include "tarnwick/main/inventory/actions/InventoryAction.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Shows the screen where the player can open a case or box.
class OpenAction : public InventoryAction {
  public:
    InventoryActionKind Kind() const override { return InventoryActionKind::Open; }
    std::optional<std::string> Title() const override;
    bool CanApplyToItem(const ItemRef& item) const override;
    void ApplyToItem(const ItemRef& item) const override;
};

/// Shows one of the player's skins from all sides, or the possible contents of a case or box in the shop.
class InspectAction : public InventoryAction {
  public:
    InventoryActionKind Kind() const override { return InventoryActionKind::Inspect; }
    std::optional<std::string> Title() const override;
    bool CanApplyToItem(const ItemRef& item) const override;
    void ApplyToItem(const ItemRef& item) const override;
    bool CanApplyToDefinition(const DefinitionRef& definition) const override;
    void ApplyToDefinition(const DefinitionRef& definition) const override;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
