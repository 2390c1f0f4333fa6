#include "tarnwick/inventory/InventoryManager.h"

#include <algorithm>

#include "engine/runtime/Sort.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/services/InventoryClient.h"
#include "tarnwick/core/MainThreadScheduler.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/inventory/ItemName.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

using namespace ServiceProtocol;
using Brannic::InventoryChange;
using Brannic::InventoryClient;

FIELDS(InventoryManager)

namespace {

constexpr char ItemFolder[] = "Items";

InventoryItemId IdOf(const Brannic::InventoryItem& item) {
    return InventoryItemId(item.Definition()->Id);
}

}  // namespace

// --- Set-up ---

void InventoryManager::SetUp() {
    const auto all = ResourceLoader::LoadAll<InventoryItemDefintion>(ItemFolder);
    Fill(_badges, all);
    Fill(_skins, all);
    Fill(_cases, all);
    _settings = ResourceLoader::LoadSingle<InventorySettings>();
    if (!Brannic::BrannicClient::IsInitialized()) return;

    // The backend reports changes on its own threads, but screens need them on the main one.
    const auto post = [](Event<>& event) {
        MainThreadScheduler::UpdateScheduler().Context()->Post([&event] { event.Raise(); });
    };
    _itemsChangedOnBackend = [post](const auto&) { post(SkerrInventory::ItemsChanged()); };
    _currenciesChangedOnBackend = [post](const auto&) { post(SkerrInventory::CurrencyChanged()); };
    InventoryClient::Instance()->ItemsChanged.Add(_itemsChangedOnBackend);
    InventoryClient::Instance()->CurrenciesChanged.Add(_currenciesChangedOnBackend);
}

void InventoryManager::WhenDestroyed() {
    Singleton::WhenDestroyed();
    if (!_itemsChangedOnBackend || !Brannic::BrannicClient::IsInitialized()) return;
    InventoryClient::Instance()->ItemsChanged.Remove(_itemsChangedOnBackend);
    InventoryClient::Instance()->CurrenciesChanged.Remove(_currenciesChangedOnBackend);
}

template <class Definition>
void InventoryManager::Fill(Table<Definition>& table,
                            const std::vector<AssetRef<InventoryItemDefintion>>& all) {
    for (const auto& item : all) {
        if (const auto definition = item.As<Definition>()) table.Add(definition->Id(), definition);
    }
}

// --- What the player owns ---

InventoryManager::Items InventoryManager::GetItems() const {
    return ItemsIf([](const Brannic::InventoryItem&) { return true; });
}

InventoryManager::Items InventoryManager::ItemsIf(
    const std::function<bool(const Brannic::InventoryItem&)>& isWanted) const {
    Items items;
    const Json records = Skerrow::Instance()->Profile().GetValue(Profile::InventoryItems);
    for (const Json& record : records.AsList()) {
        auto item = Skerrow::ParseInventoryItem(record.AsText());
        if (isWanted(*item)) items.push_back(std::move(item));
    }
    return items;
}

InventoryManager::Items InventoryManager::GetSkinItems() const {
    return ItemsIf([this](const Brannic::InventoryItem& item) { return IsSkin(IdOf(item)); });
}

InventoryManager::Items InventoryManager::GetBadgeItems() const {
    return ItemsIf([this](const Brannic::InventoryItem& item) { return IsBadge(IdOf(item)); });
}

bool InventoryManager::HasItem(InventoryItemId id) const {
    return std::ranges::any_of(GetItems(), [id](const ItemRef& item) { return IdOf(*item) == id; });
}

int InventoryManager::GetNewItemCount() const {
    return int(ItemsIf(&InventoryExtension::IsNew).size());
}

InventoryItemId InventoryManager::GetEquippedBadgeId() const {
    for (const ItemRef& item : GetBadgeItems()) {
        if (InventoryExtension::IsEquipped(*item)) return IdOf(*item);
    }
    return InventoryItemId::None;
}

std::map<InventoryManager::WeaponId, AssetRef<SkinDefinition>> InventoryManager::GetEquippedSkins() const {
    std::map<WeaponId, AssetRef<SkinDefinition>> skins;
    for (const ItemRef& item : GetSkinItems()) {
        if (!InventoryExtension::IsEquipped(*item)) continue;
        const AssetRef<SkinDefinition> skin = GetSkinDefinition(IdOf(*item));
        skins[skin->WeaponId()] = skin;
    }
    return skins;
}

int InventoryManager::GetBalance(CurrencyType currency) const {
    const Json balances = Skerrow::Instance()->Profile().GetValue(Profile::InventoryCurrencies);
    return balances.AsList().at(currency == CurrencyType::Coins ? 0 : 1).ToInt32();
}

// --- The game's own definitions ---

template <class Definition>
AssetRef<Definition> InventoryManager::Get(const Table<Definition>& table, InventoryItemId id) {
    const AssetRef<Definition>* const found = table.Find(id);
    if (!found) throw KeyNotFoundError(NameOf(typeid(Definition)) + " has no item " + EnumName(id));
    return *found;
}

AssetRef<InventoryItemDefintion> InventoryManager::FindDefinition(InventoryItemId id) const {
    if (const auto* const skin = _skins.Find(id)) return *skin;
    if (const auto* const badge = _badges.Find(id)) return *badge;
    if (const auto* const found = _cases.Find(id)) return *found;
    return {};
}

AssetRef<InventoryItemDefintion> InventoryManager::GetDefinition(InventoryItemId id) const {
    const auto definition = FindDefinition(id);
    if (!definition) throw KeyNotFoundError("there is no item " + EnumName(id));
    return definition;
}

AssetRef<SkinDefinition> InventoryManager::GetSkinDefinition(InventoryItemId id) const {
    return Get(_skins, id);
}
AssetRef<BadgeDefintion> InventoryManager::GetBadgeDefinition(InventoryItemId id) const {
    return Get(_badges, id);
}
AssetRef<CaseDefinition> InventoryManager::GetCaseDefinition(InventoryItemId id) const {
    return Get(_cases, id);
}

std::vector<AssetRef<SkinDefinition>> InventoryManager::GetAllSkins() const {
    return _skins.Values();
}

ItemRarity InventoryManager::GetRarity(InventoryItemId id) const {
    return IsSkin(id) ? InventoryExtension::GetRarity(*GetSkinDefinition(id)) : ItemRarity::None;
}

Color InventoryManager::GetItemColor(InventoryItemId id) const {
    const auto definition = FindDefinition(id);
    return definition ? GetItemColor(*definition) : Color::Clear;
}

Color InventoryManager::GetItemColor(const InventoryItemDefintion& definition) const {
    if (dynamic_cast<const SkinDefinition*>(&definition)) {
        return _settings->GetRarityColor(InventoryExtension::GetRarity(definition));
    }
    if (const auto* const found = dynamic_cast<const CaseDefinition*>(&definition)) {
        return found->IsBox() ? _settings->BoxColor() : _settings->CaseColor();
    }
    if (dynamic_cast<const BadgeDefintion*>(&definition)) {
        return _settings->GetBadgeRarityColor(InventoryExtension::GetBadgeRarity(definition));
    }
    return Color::White;
}

std::string InventoryManager::GetItemName(InventoryItemId id) const {
    return ItemName(id);
}

// --- What the service offers ---

std::vector<InventoryManager::DefinitionRef> InventoryManager::GetServerDefinitions() const {
    std::vector<DefinitionRef> definitions;
    for (const auto& [id, definition] : SkerrInventory::Definitions()) definitions.push_back(definition);
    return definitions;
}

std::vector<InventoryManager::DefinitionRef> InventoryManager::GetCaseDefinitions() const {
    auto definitions = GetServerDefinitions();
    std::erase_if(definitions, [this](const DefinitionRef& one) { return !IsCaseDefinition(*one); });
    return definitions;
}

std::vector<InventoryManager::DefinitionRef> InventoryManager::SkinsOf(
    ItemCollection collection, const std::function<bool(const ItemDefinition&)>& isWanted) const {
    auto skins = GetServerDefinitions();
    std::erase_if(skins, [&](const DefinitionRef& one) {
        return !IsSkin(*one) || InventoryExtension::GetCollection(*one) != collection || !isWanted(*one);
    });
    Sort(skins, [](const DefinitionRef& a, const DefinitionRef& b) {
        return Compare(InventoryExtension::GetRarity(*a), InventoryExtension::GetRarity(*b));
    });
    return skins;
}

std::vector<InventoryManager::DefinitionRef> InventoryManager::GetCollectionSkins(
    ItemCollection collection) const {
    return SkinsOf(collection, [this](const ItemDefinition& one) {
        return GetSkinDefinition(InventoryItemId(one.Id))->WeaponId() != WeaponId::Knife;
    });
}

std::vector<InventoryManager::DefinitionRef> InventoryManager::GetCollectionRareSkins(
    ItemCollection collection) const {
    return SkinsOf(collection, [](const ItemDefinition& one) {
        return InventoryExtension::GetRarity(one) > ItemRarity::Uncommon;
    });
}

CurrencyType InventoryManager::GetPriceCurrency(const ItemDefinition& definition) {
    if (HasCoinsPrice(definition)) return CurrencyType::Coins;
    if (HasGoldPrice(definition)) return CurrencyType::Gold;
    throw InvalidOperationError(Format("item {0} cannot be bought", definition.Id));
}

std::int64_t InventoryManager::GetPrice(const ItemDefinition& definition, CurrencyType currency, int count) {
    const auto price = definition.BuyPrices.find(int(currency));
    if (price == definition.BuyPrices.end()) {
        throw KeyNotFoundError(Format("item {0} cannot be bought for {1}", definition.Id, currency));
    }
    return std::int64_t(price->second) * count;
}

bool InventoryManager::CanAfford(const ItemDefinition& definition, int count) const {
    const CurrencyType currency = GetPriceCurrency(definition);
    return GetBalance(currency) >= GetPrice(definition, currency, count);
}

// --- Requests to the service ---

Task<> InventoryManager::ApplyItem(ItemRef item, bool awaitReply) {
    JsonMap message{{Key::Kind, Request::ItemState}, {Key::Item, item->Id()}, {Key::State, item->Flags()}};
    if (awaitReply) {
        co_await Skerrow::Instance()->RequestOrFail(std::move(message));
    } else {
        Skerrow::Instance()->Send(std::move(message));
    }
}

namespace {

/// Returns null if the connection was lost.
Task<Json> Trade(JsonMap message) {
    try {
        co_return co_await Skerrow::Instance()->RequestOrFail(std::move(message));
    } catch (const OperationCancelledError&) {
        co_return nullptr;
    }
}

/// Returns what the player got: one item, or nothing if the connection was lost. Throws if the service has
/// refused.
InventoryChange ReadChange(const Json& answer) {
    if (answer.IsNull()) return {};
    const Json* const list = answer.AsMap().Find(Key::List);
    if (!list || list->AsList().empty()) throw InvalidOperationError("the service has refused");
    InventoryChange change;
    change.Items.push_back(
        Skerrow::ParseInventoryItem(list->AsList().front().AsMap().At(Key::Record).AsText()));
    return change;
}

}  // namespace

Task<> InventoryManager::BuyAsync(DefinitionRef definition, int count) {
    co_await Trade(JsonMap{{Key::Kind, Request::BuyItem}, {Key::Item, definition->Id}, {Key::Count, count}});
}

Task<InventoryChange> InventoryManager::OpenAsync(ItemRef item) {
    co_return ReadChange(co_await Trade(JsonMap{{Key::Kind, Request::OpenItem}, {Key::Item, item->Id()}}));
}

Task<InventoryChange> InventoryManager::CraftAsync(Items items) {
    if (items.size() != SkinsPerCraft) {
        throw ArgumentError(Format("crafting takes {0} items, not {1}", SkinsPerCraft, items.size()));
    }
    JsonList ids;
    for (const ItemRef& item : items) ids.push_back(item->Id());
    co_return ReadChange(
        co_await Trade(JsonMap{{Key::Kind, Request::CraftItems}, {Key::List, std::move(ids)}}));
}

Task<> InventoryManager::ExchangeCurrencyAsync() {
    co_await Trade(JsonMap{{Key::Kind, Request::Exchange}});
}

void InventoryManager::SetItemState(const std::string& itemId, int state) {
    Json records = Skerrow::Instance()->Profile().GetValue(Profile::InventoryItems);  // shares the list
    for (Json& record : records.AsList()) {
        std::vector<std::string> fields = Split(record.AsText(), ";");
        if (fields[0] != itemId || fields.size() < 3) continue;
        fields[2] = Engine::ToText(state);
        record = Join(fields, ";");
        return;
    }
}

void InventoryManager::MarkSeen(const ItemRef& item) {
    if (!InventoryExtension::IsNew(*item)) return;
    item->SetFlags(0);
    SetItemState(Engine::ToText(item->Id()), 0);
    _newItemsChanged.Raise();
    Detach(ApplyItem(item, false));
}

Task<InventoryChange> InventoryManager::RunScript(std::string name) {
    return InventoryClient::Instance()->ExchangeItemsAsync(std::move(name), {}, {});
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
