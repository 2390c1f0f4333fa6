#pragma once

#include <optional>
#include <string>

#include "tarnwick/inventory/InventoryManager.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// What the player can do with an item.
enum class InventoryActionKind : std::int32_t { Equip, Unequip, Inspect, Buy, Open, Craft };
ENUM_NAMES(InventoryActionKind, Equip, Unequip, Inspect, Buy, Open, Craft)

/// An action of one of these kinds, on an item that the player owns or on one in the shop. If it supports
/// only one of the two, it is never offered for the other. `InventoryActionRegistry` has all actions.
class InventoryAction {
  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    virtual ~InventoryAction() = default;
    virtual InventoryActionKind Kind() const = 0;
    /// Returns the title in the current language.
    virtual std::optional<std::string> Title() const = 0;

    virtual bool CanApplyToItem(const ItemRef&) const { return false; }
    virtual bool CanApplyToDefinition(const DefinitionRef&) const { return false; }
    /// Both return at once, and handle all messages to the player themselves.
    virtual void ApplyToItem(const ItemRef&) const { ThrowNotApplicable("an owned item"); }
    virtual void ApplyToDefinition(const DefinitionRef&) const { ThrowNotApplicable("a shop item"); }

  private:
    [[noreturn]] void ThrowNotApplicable(const char* target) const {
        throw NotImplementedError(Format("{0} does not apply to {1}", Kind(), target));
    }
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
