#include "tarnwick/backend/client/remote/InventoryRemoteService.h"

#include "protocol/backend/Currencies.pb.h"
#include "protocol/backend/Inventory.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

InventoryRemoteService::InventoryRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "InventoryRemoteService") {}

std::vector<Protobuf::ItemDefinition> InventoryRemoteService::GetInventoryItemDefinitions(
    const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::ItemDefinition>>("getInventoryItemDefinitions", token);
}

std::optional<Protobuf::Inventory> InventoryRemoteService::GetPlayerInventory(
    const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Inventory>>("getPlayerInventory", token);
}

std::optional<Protobuf::InventoryItem> InventoryRemoteService::ConsumeInventoryItem(
    std::int32_t itemId, std::int32_t quantity, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::InventoryItem>>("consumeInventoryItem", token, itemId, quantity);
}

std::vector<Protobuf::InventoryItem> InventoryRemoteService::TransferInventoryItems(
    std::int32_t sourceId, std::int32_t targetId, std::int32_t quantity,
    const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::InventoryItem>>("transferInventoryItems", token, sourceId, targetId,
                                                        quantity);
}

std::optional<Protobuf::InventoryChange> InventoryRemoteService::ExchangeInventoryItems(
    const std::string& exchange, const std::vector<Protobuf::CurrencyAmount>& currencies,
    const std::vector<std::int32_t>& itemIds, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::InventoryChange>>("exchangeInventoryItems", token, exchange,
                                                            currencies, itemIds);
}

std::vector<Protobuf::InventoryItem> InventoryRemoteService::TradeInventoryItems(
    const std::vector<std::int32_t>& itemIds, const std::vector<Protobuf::CurrencyAmount>& currencies,
    std::optional<std::int64_t> number, const std::vector<std::int32_t>& otherItemIds,
    const std::vector<Protobuf::CurrencyAmount>& otherCurrencies, const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::InventoryItem>>("tradeInventoryItems", token, itemIds, currencies,
                                                        number, otherItemIds, otherCurrencies);
}

std::optional<Protobuf::InventoryItem> InventoryRemoteService::SellInventoryItem(
    std::int32_t itemId, std::int32_t quantity, std::int32_t currencyId,
    const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::InventoryItem>>("sellInventoryItem", token, itemId, quantity,
                                                          currencyId);
}

std::vector<Protobuf::InventoryItem> InventoryRemoteService::BuyInventoryItem(
    std::int32_t definitionId, std::int32_t quantity, std::int32_t currencyId, bool multipleInstances,
    const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::InventoryItem>>("buyInventoryItem", token, definitionId, quantity,
                                                        currencyId, multipleInstances);
}

void InventoryRemoteService::SetInventoryItemFlags(const Protobuf::IntMap& flags,
                                                   const CancellationToken& token) const {
    Invoke<void>("setInventoryItemFlags", token, flags);
}

}  // namespace Vornhelm::Brannic
