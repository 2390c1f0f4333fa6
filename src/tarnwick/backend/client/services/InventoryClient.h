#pragma once

#include <map>

#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/backend/client/remote/AdsRemoteService.h"
#include "tarnwick/backend/client/remote/InventoryRemoteService.h"

namespace Vornhelm::Brannic {

class InventoryItemConverter;

/// What the player owns, and the catalogue of all items.
///
/// Changes apply here after the server has made them, except for item flags, which change here first. Items
/// are identified by their own IDs, kinds of items by definition IDs.
class InventoryClient : public ServiceSingleton<InventoryClient> {
  public:
    using Item = std::shared_ptr<InventoryItem>;
    using Items = std::vector<Item>;
    using Definition = std::shared_ptr<const ItemDefinition>;

    explicit InventoryClient(const std::shared_ptr<RpcSupport::RpcConnection>& connection);

    // What is known without asking the server; nothing before the first sign-in.

    Items GetItems() const;
    CurrencyAmounts GetCurrencies() const;
    std::vector<Definition> GetItemDefinitions() const;
    /// Both throw InventoryException for an unknown ID.
    std::int32_t GetCurrencyAmount(std::int32_t currencyId) const;
    Definition GetItemDefinition(std::int32_t definitionId) const;

    // Operations.

    /// Returns the updated item. If its quantity is 0, it is used up and removed here.
    Engine::Task<Item> ConsumeItemAsync(std::int32_t itemId, std::int32_t quantity);
    /// Returns the updated item, which is kept here even if its quantity is 0.
    Engine::Task<Item> SellItemAsync(std::int32_t itemId, std::int32_t quantity, std::int32_t currencyId);
    /// Returns the items bought. Only the first is kept here, unless `multipleInstances` is true.
    Engine::Task<Items> BuyItemAsync(std::int32_t definitionId, std::int32_t quantity,
                                     std::int32_t currencyId, bool multipleInstances);
    Engine::Task<> TransferItemsAsync(std::int32_t sourceId, std::int32_t targetId, std::int32_t quantity);
    /// Sets flags by item ID. The items here change before the server answers. No event is raised.
    Engine::Task<> SetItemFlagsAsync(std::map<std::int32_t, std::int32_t> flags);
    Engine::Task<> SetItemFlagsAsync(std::int32_t itemId, std::int32_t flags) {
        return SetItemFlagsAsync(std::map<std::int32_t, std::int32_t>{{itemId, flags}});
    }
    /// Gives up the currencies and items, and returns what the player gets for them.
    Engine::Task<InventoryChange> ExchangeItemsAsync(std::string exchange, CurrencyAmounts currencies,
                                                     std::vector<std::int32_t> itemIds);
    /// Requests the reward for a watched advertisement. The reward arrives with the event AdRewarded.
    Engine::Task<> GiveAdRewardAsync(std::string reward);

    // Events.

    ServiceEvent<AdRewardedEventArgs> AdRewarded;
    ServiceEvent<ItemsChangedEventArgs> ItemsChanged;
    ServiceEvent<CurrenciesChangedEventArgs> CurrenciesChanged;

    void Load() override;

  private:
    class AdsEventListener;
    struct Possessions {
        Engine::OrderedMap<std::int32_t, Item> items;  // by item id
        CurrencyAmounts currencies;

        /// An item that the server grants under a known ID replaces the previous one.
        void Add(const Items& added);
        void Add(const CurrencyAmounts& added);
    };

    std::shared_ptr<const InventoryItemConverter> Converter() const { return _converter.Get(); }
    Item ReadItem(const std::optional<Protobuf::InventoryItem>& message) const;

    const InventoryRemoteService _remote;
    const AdsRemoteService _adsRemote;
    Guarded<std::shared_ptr<const InventoryItemConverter>> _converter;  // contains the definitions
    Guarded<Possessions> _possessions;
};

}  // namespace Vornhelm::Brannic
