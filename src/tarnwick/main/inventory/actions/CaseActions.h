#pragma once

#include "tarnwick/main/inventory/actions/InventoryAction.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Opens a case or box.
class OpenAction : public InventoryAction {
  public:
    InventoryActionKind Kind() const override { return InventoryActionKind::Open; }
    std::optional<std::string> Title() const override;
    bool CanApplyToItem(const ItemRef& item) const override;
    void ApplyToItem(const ItemRef& item) const override;
};

/// Shows one of the player's skins from all sides, or what a case or box of the shop may hold.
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
