#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// The player's items and currencies. Items are identified by their own IDs, kinds of items by definition
/// IDs.
class InventoryRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit InventoryRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    std::vector<Protobuf::ItemDefinition> GetInventoryItemDefinitions(
        const CancellationToken& token = {}) const;
    std::optional<Protobuf::Inventory> GetPlayerInventory(const CancellationToken& token = {}) const;
    /// Returns the updated item. If its quantity is 0, it is used up.
    std::optional<Protobuf::InventoryItem> ConsumeInventoryItem(std::int32_t itemId, std::int32_t quantity,
                                                                const CancellationToken& token = {}) const;
    /// Returns the two updated items, or only the target if the source is used up.
    std::vector<Protobuf::InventoryItem> TransferInventoryItems(std::int32_t sourceId, std::int32_t targetId,
                                                                std::int32_t quantity,
                                                                const CancellationToken& token = {}) const;
    /// Gives up the currencies and items, and returns what the exchange gives for them.
    std::optional<Protobuf::InventoryChange> ExchangeInventoryItems(
        const std::string& exchange, const std::vector<Protobuf::CurrencyAmount>& currencies,
        const std::vector<std::int32_t>& itemIds, const CancellationToken& token = {}) const;
    std::vector<Protobuf::InventoryItem> TradeInventoryItems(
        const std::vector<std::int32_t>& itemIds, const std::vector<Protobuf::CurrencyAmount>& currencies,
        std::optional<std::int64_t> number, const std::vector<std::int32_t>& otherItemIds,
        const std::vector<Protobuf::CurrencyAmount>& otherCurrencies,
        const CancellationToken& token = {}) const;
    /// Returns the updated item.
    std::optional<Protobuf::InventoryItem> SellInventoryItem(std::int32_t itemId, std::int32_t quantity,
                                                             std::int32_t currencyId,
                                                             const CancellationToken& token = {}) const;
    /// Returns the items bought.
    std::vector<Protobuf::InventoryItem> BuyInventoryItem(std::int32_t definitionId, std::int32_t quantity,
                                                          std::int32_t currencyId, bool multipleInstances,
                                                          const CancellationToken& token = {}) const;
    void SetInventoryItemFlags(const Protobuf::IntMap& flags, const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
