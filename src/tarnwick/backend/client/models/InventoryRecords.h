#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/OrderedMap.h"
#include "tarnwick/backend/client/core/BrannicClientException.h"
#include "tarnwick/backend/client/core/Guarded.h"

namespace Vornhelm::Brannic {

/// Amounts by currency id: `amounts.At(101)`.
class CurrencyAmounts : public Engine::OrderedMap<std::int32_t, std::int32_t> {
  public:
    CurrencyAmounts() = default;
    CurrencyAmounts(std::int32_t currency, std::int32_t amount) { SetAmount(currency, amount); }

    void SetAmount(std::int32_t currency, std::int32_t amount) { Set(currency, amount); }
    /// A missing currency counts as 0. The result may be negative.
    void AddAmount(std::int32_t currency, std::int32_t amount);
    void SubtractAmount(std::int32_t currency, std::int32_t amount) { AddAmount(currency, -amount); }
    bool HasAmounts() const { return !IsEmpty(); }
};

/// A kind of item from the backend's catalogue. It never changes after it is loaded.
struct ItemDefinition {
    std::int32_t Id = 0;
    std::string Name;
    // Of one unit, by currency id.
    std::map<std::int32_t, std::int32_t> BuyPrices;
    std::map<std::int32_t, std::int32_t> SellPrices;
    std::map<std::string, std::string> Properties;
};

/// One item that the player owns. The backend's threads change it while others read.
class InventoryItem {
  public:
    /// Of this item, not of its kind.
    std::int32_t Id() const { return _id.Get(); }
    void SetId(std::int32_t id) { _id.Set(id); }
    /// Null if the catalogue does not contain the kind.
    std::shared_ptr<const ItemDefinition> Definition() const { return _definition.Get(); }
    void SetDefinition(std::shared_ptr<const ItemDefinition> definition) {
        _definition.Set(std::move(definition));
    }
    std::int32_t Quantity() const { return _quantity.Get(); }
    void SetQuantity(std::int32_t quantity) { _quantity.Set(quantity); }
    std::int32_t Flags() const { return _flags.Get(); }
    void SetFlags(std::int32_t flags) { _flags.Set(flags); }
    std::int64_t ExtraValue() const { return _extraValue.Get(); }
    void SetExtraValue(std::int64_t value) { _extraValue.Set(value); }

  private:
    Guarded<std::int32_t> _id, _quantity, _flags;
    Guarded<std::shared_ptr<const ItemDefinition>> _definition;
    Guarded<std::int64_t> _extraValue;
};

/// What the player has received, for example from an exchange or as a reward.
struct InventoryChange {
    CurrencyAmounts Currencies;
    std::vector<std::shared_ptr<InventoryItem>> Items;

    bool HasItems() const { return !Items.empty(); }
    bool HasCurrencies() const { return Currencies.HasAmounts(); }
};

/// Thrown for a currency or item definition that the inventory does not know.
class InventoryException : public Engine::ErrorKind<InventoryException, BrannicClientException> {
    using ErrorKind::ErrorKind;
};

// The arguments of the inventory service's events.

struct ItemsChangedEventArgs {};
struct CurrenciesChangedEventArgs {};
/// Both amounts and both lists have been added to the inventory.
struct AdRewardedEventArgs {
    CurrencyAmounts FirstCurrencies;
    std::vector<std::shared_ptr<InventoryItem>> FirstItems;
    std::vector<std::shared_ptr<InventoryItem>> SecondItems;
    CurrencyAmounts SecondCurrencies;
};

}  // namespace Vornhelm::Brannic
