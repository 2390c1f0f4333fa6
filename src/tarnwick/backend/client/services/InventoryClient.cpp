#include "tarnwick/backend/client/services/InventoryClient.h"

#include "tarnwick/backend/client/models/Converters.h"
#include "tarnwick/backend/client/remote/AdsRemoteEventListener.h"

namespace Vornhelm::Brannic {

namespace {

std::int32_t PriceIn(std::int32_t currency, const std::map<std::int32_t, std::int32_t>& prices) {
    const auto price = prices.find(currency);
    if (price == prices.end()) {
        throw Engine::KeyNotFoundError("the item has no price in currency " + std::to_string(currency));
    }
    return price->second;
}

}  // namespace

class InventoryClient::AdsEventListener : public AdsRemoteEventListener {
  public:
    explicit AdsEventListener(InventoryClient& client) : _client(client) {}

    void OnAdRewarded(const std::vector<Protobuf::CurrencyAmount>& firstCurrencies,
                      const std::vector<Protobuf::InventoryItem>& firstItems,
                      const std::vector<Protobuf::InventoryItem>& secondItems,
                      const std::vector<Protobuf::CurrencyAmount>& secondCurrencies) override {
        const auto converter = _client.Converter();
        AdRewardedEventArgs reward;
        reward.FirstItems = converter->ToModelList(firstItems);
        reward.SecondItems = converter->ToModelList(secondItems);
        for (const auto& amount : firstCurrencies) {
            reward.FirstCurrencies.AddAmount(amount.currencyid(), amount.amount());
        }
        for (const auto& amount : secondCurrencies) {
            reward.SecondCurrencies.AddAmount(amount.currencyid(), amount.amount());
        }
        _client._possessions.Change([&](Possessions& possessions) {
            possessions.Add(reward.FirstItems);
            possessions.Add(reward.SecondItems);
            possessions.Add(reward.FirstCurrencies);
            possessions.Add(reward.SecondCurrencies);
        });
        _client.AdRewarded.Invoke(reward);
        _client.CurrenciesChanged.Invoke({});
        _client.ItemsChanged.Invoke({});
    }

  private:
    InventoryClient& _client;
};

InventoryClient::InventoryClient(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection),
      _remote(connection),
      _adsRemote(connection),
      _converter(std::make_shared<const InventoryItemConverter>(InventoryItemConverter::Definitions())) {
    Listen(std::make_shared<AdsEventListener>(*this));
}

void InventoryClient::Load() {
    InventoryItemConverter::Definitions definitions;
    for (const auto& message : _remote.GetInventoryItemDefinitions()) {
        if (!definitions.emplace(message.id(), ItemDefinitionConverter::ToModel(message)).second) {
            throw Engine::DuplicateKeyError("two kinds of items have the id " + std::to_string(message.id()));
        }
    }
    _converter.Set(std::make_shared<const InventoryItemConverter>(std::move(definitions)));

    const auto inventory = _remote.GetPlayerInventory();
    if (!inventory) throw Engine::ArgumentNullError("the backend answered without an inventory");
    Possessions possessions;
    for (const Item& item : Converter()->ToModelList(inventory->items())) {
        possessions.items.Add(item->Id(), item);
    }
    possessions.currencies =
        CurrencyAmountsConverter::ToModel({inventory->currencies().begin(), inventory->currencies().end()});
    _possessions.Set(std::move(possessions));
}

void InventoryClient::Possessions::Add(const Items& added) {
    for (const Item& item : added) items.Set(item->Id(), item);
}
void InventoryClient::Possessions::Add(const CurrencyAmounts& added) {
    for (const auto& [currency, amount] : added) currencies.AddAmount(currency, amount);
}

InventoryClient::Item InventoryClient::ReadItem(const std::optional<Protobuf::InventoryItem>& message) const {
    if (!message) throw Engine::ArgumentNullError("the backend answered without an item");
    return Converter()->ToModel(*message);
}

// --- What is known without asking the server ---

InventoryClient::Items InventoryClient::GetItems() const {
    return _possessions.Read([](const Possessions& possessions) { return possessions.items.Values(); });
}

CurrencyAmounts InventoryClient::GetCurrencies() const {
    return _possessions.Read([](const Possessions& possessions) { return possessions.currencies; });
}

std::vector<InventoryClient::Definition> InventoryClient::GetItemDefinitions() const {
    const auto converter = Converter();
    std::vector<Definition> definitions;
    for (const auto& [id, definition] : converter->KnownDefinitions()) definitions.push_back(definition);
    return definitions;
}

std::int32_t InventoryClient::GetCurrencyAmount(std::int32_t currencyId) const {
    return _possessions.Read([&](const Possessions& possessions) {
        const std::int32_t* amount = possessions.currencies.Find(currencyId);
        if (!amount) throw InventoryException("there is no currency " + std::to_string(currencyId));
        return *amount;
    });
}

InventoryClient::Definition InventoryClient::GetItemDefinition(std::int32_t definitionId) const {
    const auto converter = Converter();
    const auto found = converter->KnownDefinitions().find(definitionId);
    if (found == converter->KnownDefinitions().end()) {
        throw InventoryException("there is no kind of item with the id " + std::to_string(definitionId));
    }
    return found->second;
}

// --- Operations ---

Engine::Task<InventoryClient::Item> InventoryClient::ConsumeItemAsync(std::int32_t itemId,
                                                                      std::int32_t quantity) {
    return RunAsync([=, this] {
        const Item item = ReadItem(_remote.ConsumeInventoryItem(itemId, quantity));
        _possessions.Change([&](Possessions& possessions) {
            if (item->Quantity() != 0) {
                possessions.items.Set(itemId, item);
            } else {
                possessions.items.Remove(itemId);
            }
        });
        ItemsChanged.Invoke({});
        return item;
    });
}

Engine::Task<InventoryClient::Item> InventoryClient::SellItemAsync(std::int32_t itemId, std::int32_t quantity,
                                                                   std::int32_t currencyId) {
    return RunAsync([=, this] {
        const Item item = ReadItem(_remote.SellInventoryItem(itemId, quantity, currencyId));
        _possessions.Change([&](Possessions& possessions) {
            possessions.items.Set(itemId, item);
            const Definition definition = item->Definition();
            if (!definition) {
                throw Engine::KeyNotFoundError("the kind of item " + std::to_string(itemId) + " is unknown");
            }
            possessions.currencies.AddAmount(currencyId,
                                             quantity * PriceIn(currencyId, definition->SellPrices));
        });
        ItemsChanged.Invoke({});
        CurrenciesChanged.Invoke({});
        return item;
    });
}

Engine::Task<InventoryClient::Items> InventoryClient::BuyItemAsync(std::int32_t definitionId,
                                                                   std::int32_t quantity,
                                                                   std::int32_t currencyId,
                                                                   bool multipleInstances) {
    return RunAsync([=, this] {
        const Items bought = Converter()->ToModelList(
            _remote.BuyInventoryItem(definitionId, quantity, currencyId, multipleInstances));
        const std::int32_t price = PriceIn(currencyId, GetItemDefinition(definitionId)->BuyPrices);
        const bool keepsAll = multipleInstances || bought.empty();
        _possessions.Change([&](Possessions& possessions) {
            possessions.currencies.At(currencyId) -= quantity * price;
            possessions.Add(keepsAll ? bought : Items{bought.front()});
        });
        CurrenciesChanged.Invoke({});
        ItemsChanged.Invoke({});
        return bought;
    });
}

Engine::Task<> InventoryClient::TransferItemsAsync(std::int32_t sourceId, std::int32_t targetId,
                                                   std::int32_t quantity) {
    return RunAsync([=, this] {
        std::map<std::int32_t, Item> changed;
        for (const Item& item :
             Converter()->ToModelList(_remote.TransferInventoryItems(sourceId, targetId, quantity))) {
            changed[item->Id()] = item;
        }
        const auto target = changed.find(targetId);
        _possessions.Change([&](Possessions& possessions) {
            if (const auto source = changed.find(sourceId); source != changed.end()) {
                possessions.items.Set(sourceId, source->second);
            } else {
                possessions.items.Remove(sourceId);
            }
            if (target == changed.end()) {
                throw Engine::KeyNotFoundError("the backend answered without item " +
                                               std::to_string(targetId));
            }
            possessions.items.Set(targetId, target->second);
        });
        ItemsChanged.Invoke({});
    });
}

Engine::Task<> InventoryClient::SetItemFlagsAsync(std::map<std::int32_t, std::int32_t> flags) {
    return RunAsync([=, this] {
        _possessions.Read([&](const Possessions& possessions) {
            for (const auto& [itemId, value] : flags) possessions.items.At(itemId)->SetFlags(value);
        });
        Protobuf::IntMap message;
        message.mutable_flags()->insert(flags.begin(), flags.end());
        _remote.SetInventoryItemFlags(message);
    });
}

Engine::Task<InventoryChange> InventoryClient::ExchangeItemsAsync(std::string exchange,
                                                                  CurrencyAmounts currencies,
                                                                  std::vector<std::int32_t> itemIds) {
    return RunAsync([=, this] {
        const auto message =
            _remote.ExchangeInventoryItems(exchange, CurrencyAmountsConverter::ToProto(currencies), itemIds);
        if (!message) throw Engine::ArgumentNullError("the backend answered without the exchange's result");
        const InventoryChange gained = Converter()->ToModel(*message);
        _possessions.Change([&](Possessions& possessions) {
            for (const auto& [currency, amount] : currencies) {
                possessions.currencies.SubtractAmount(currency, amount);
            }
            for (const std::int32_t itemId : itemIds) possessions.items.Remove(itemId);
            possessions.Add(gained.Currencies);
            possessions.Add(gained.Items);
        });
        ItemsChanged.Invoke({});
        CurrenciesChanged.Invoke({});
        return gained;
    });
}

Engine::Task<> InventoryClient::GiveAdRewardAsync(std::string reward) {
    return RunAsync([=, this] { _adsRemote.GiveAdReward(reward); });
}

}  // namespace Vornhelm::Brannic
