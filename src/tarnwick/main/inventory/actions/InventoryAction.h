#pragma once

#include <optional>
#include <string>

#include "tarnwick/inventory/InventoryManager.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// What the player can do with an item.
enum class InventoryActionKind : std::int32_t { Equip, Unequip, Inspect, Buy, Open, Craft };
ENUM_NAMES(InventoryActionKind, Equip, Unequip, Inspect, Buy, Open, Craft)

/// One of these things: with an item that he owns, or with one that the shop has. `InventoryActionRegistry`
/// has them all. An action that does not serve one of the two is never offered there.
class InventoryAction {
  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    virtual ~InventoryAction() = default;
    virtual InventoryActionKind Kind() const = 0;
    /// In the language of the moment.
    virtual std::optional<std::string> Title() const = 0;

    virtual bool CanApplyToItem(const ItemRef&) const { return false; }
    virtual bool CanApplyToDefinition(const DefinitionRef&) const { return false; }
    /// They return at once, and tell the player whatever there is to tell.
    virtual void ApplyToItem(const ItemRef&) const { RaiseNotServed("an owned item"); }
    virtual void ApplyToDefinition(const DefinitionRef&) const { RaiseNotServed("an item of the shop"); }

  private:
    [[noreturn]] void RaiseNotServed(const char* target) const {
        throw NotImplementedError(Format("{0} does nothing with {1}", Kind(), target));
    }
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
