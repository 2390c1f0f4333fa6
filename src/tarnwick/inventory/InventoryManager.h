#pragma once

#include <functional>
#include <map>

#include "protocol/players/Texts.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/inventory/InventoryExtension.h"
#include "tarnwick/service/SkerrInventory.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The player's items and money, and what the game knows about all items. What the player owns is read from
/// the profile at each call.
class InventoryManager : public Singleton<InventoryManager> {
    REFLECTED(InventoryManager, Singleton<InventoryManager>)

  public:
    using ItemDefinition = Brannic::ItemDefinition;
    using DefinitionRef = std::shared_ptr<const ItemDefinition>;
    using ItemRef = std::shared_ptr<Brannic::InventoryItem>;
    using Items = std::vector<ItemRef>;
    using WeaponId = Tarnwick::Inventory::WeaponId;

    // --- What the player owns. Lists are in the profile's order. ---

    Items GetItems() const;
    Items GetSkinItems() const;
    Items GetBadgeItems() const;
    bool HasItem(InventoryItemId id) const;
    int GetNewItemCount() const;
    /// Returns None if the player wears no badge.
    InventoryItemId GetEquippedBadgeId() const;
    AssetRef<BadgeDefintion> GetEquippedBadge() const { return GetBadgeDefinition(GetEquippedBadgeId()); }
    std::map<WeaponId, AssetRef<SkinDefinition>> GetEquippedSkins() const;

    int GetBalance(CurrencyType currency) const;
    int Coins() const { return GetBalance(CurrencyType::Coins); }
    int Gold() const { return GetBalance(CurrencyType::Gold); }

    // --- The game's own definitions. Get…Definition throws KeyNotFoundError if there is none for the id. ---

    AssetRef<InventoryItemDefintion> GetDefinition(InventoryItemId id) const;
    bool HasDefinition(InventoryItemId id) const { return bool(FindDefinition(id)); }
    AssetRef<SkinDefinition> GetSkinDefinition(InventoryItemId id) const;
    AssetRef<BadgeDefintion> GetBadgeDefinition(InventoryItemId id) const;
    AssetRef<CaseDefinition> GetCaseDefinition(InventoryItemId id) const;
    std::vector<AssetRef<SkinDefinition>> GetAllSkins() const;

    bool IsSkin(InventoryItemId id) const { return _skins.Contains(id); }
    bool IsSkin(const ItemDefinition& definition) const { return IsSkin(InventoryItemId(definition.Id)); }
    bool IsBadge(InventoryItemId id) const { return _badges.Contains(id); }
    bool IsBadge(const ItemDefinition& definition) const { return IsBadge(InventoryItemId(definition.Id)); }
    bool IsCaseDefinition(const ItemDefinition& definition) const {
        return _cases.Contains(InventoryItemId(definition.Id));
    }

    AssetRef<Sprite> GetPreviewImage(InventoryItemId id) const { return GetDefinition(id)->PreviewImage(); }
    AssetRef<Sprite> GetPreviewImage(const ItemDefinition& definition) const {
        return GetPreviewImage(InventoryItemId(definition.Id));
    }
    /// Returns None for items that are not skins.
    ItemRarity GetRarity(InventoryItemId id) const;
    /// Returns Clear for an unknown id.
    Color GetItemColor(InventoryItemId id) const;
    Color GetItemColor(const InventoryItemDefintion& definition) const;
    Color GetItemColor(const ItemDefinition& definition) const {
        return GetItemColor(*GetDefinition(InventoryItemId(definition.Id)));
    }
    std::string GetItemName(InventoryItemId id) const;
    std::string GetItemName(const ItemDefinition& definition) const {
        return GetItemName(InventoryItemId(definition.Id));
    }

    // --- What the service offers. Collections go from common to rare; GetCollectionSkins omits knives. ---

    std::vector<DefinitionRef> GetServerDefinitions() const;
    std::vector<DefinitionRef> GetCaseDefinitions() const;
    std::vector<DefinitionRef> GetCollectionSkins(ItemCollection collection) const;
    std::vector<DefinitionRef> GetCollectionRareSkins(ItemCollection collection) const;

    static bool HasPrice(const ItemDefinition& definition, CurrencyType currency) {
        return definition.BuyPrices.contains(int(currency));
    }
    static bool HasCoinsPrice(const ItemDefinition& definition) {
        return HasPrice(definition, CurrencyType::Coins);
    }
    static bool HasGoldPrice(const ItemDefinition& definition) {
        return HasPrice(definition, CurrencyType::Gold);
    }
    /// Returns Coins if the item has both prices. Throws InvalidOperationError if it has none.
    static CurrencyType GetPriceCurrency(const ItemDefinition& definition);
    static std::int64_t GetPrice(const ItemDefinition& definition, CurrencyType currency, int count);
    bool CanAfford(const ItemDefinition& definition, int count) const;

    // --- Requests to the service. They fail if there is no connection or the service reports an error.
    // OpenAsync and CraftAsync also fail if it refuses. The others do not: the service tells the player why.
    //
    // If the connection is lost before the answer arrives, the outcome of a trade is unknown: it ends without
    // an error, and returns nothing. The player is told about the lost connection, and the next profile shows
    // what they own. ---

    /// Sends the item's state. Never fails unless `awaitReply` is set.
    Task<> ApplyItem(ItemRef item, bool awaitReply);
    /// The items arrive with the next change of the profile.
    Task<> BuyAsync(DefinitionRef definition, int count);
    Task<Brannic::InventoryChange> OpenAsync(ItemRef item);
    /// How many skins are traded for a better one.
    static constexpr int SkinsPerCraft = ServiceProtocol::SkinsPerCraft;
    Task<Brannic::InventoryChange> CraftAsync(Items items);
    Task<> ExchangeCurrencyAsync();

    /// Changes the item's state in the profile, before the service knows it. `itemId` identifies the owned
    /// item, not its definition.
    void SetItemState(const std::string& itemId, int state);
    /// Called when the player has looked at the item.
    void MarkSeen(const ItemRef& item);

    // --- Rewards that a backend may give. Ours has none: rewards for a match come through MatchClaims. ---

    Task<Brannic::InventoryChange> RunRewardScript() { return RunScript("match_reward"); }
    Task<Brannic::InventoryChange> RunInventoryScript() { return RunScript("match_item"); }
    Task<Brannic::InventoryChange> RunInventoryScriptForLevel(int value) {
        return RunScript(Format("level_{0}", value));
    }
    Task<Brannic::InventoryChange> RunMatchInventoryScript() { return RunScript("next_match"); }

    // --- Changes. The backend reports the first two on its own threads; they are raised on the main one. ---

    Event<>& ItemsChanged() { return SkerrInventory::ItemsChanged(); }
    Event<>& CurrencyChanged() { return SkerrInventory::CurrencyChanged(); }
    Event<>& NewItemsChanged() { return _newItemsChanged; }

  protected:
    void SetUp() override;
    void WhenDestroyed() override;

  private:
    template <class Definition>
    using Table = OrderedMap<InventoryItemId, AssetRef<Definition>>;

    template <class Definition>
    static void Fill(Table<Definition>& table, const std::vector<AssetRef<InventoryItemDefintion>>& all);
    template <class Definition>
    static AssetRef<Definition> Get(const Table<Definition>& table, InventoryItemId id);
    Items ItemsIf(const std::function<bool(const Brannic::InventoryItem&)>& isWanted) const;
    /// Returns null if there is none.
    AssetRef<InventoryItemDefintion> FindDefinition(InventoryItemId id) const;
    std::vector<DefinitionRef> SkinsOf(ItemCollection collection,
                                       const std::function<bool(const ItemDefinition&)>& isWanted) const;
    static Task<Brannic::InventoryChange> RunScript(std::string name);

    Table<BadgeDefintion> _badges;
    Table<SkinDefinition> _skins;
    Table<CaseDefinition> _cases;
    AssetRef<InventorySettings> _settings;
    Engine::Action<const Brannic::ItemsChangedEventArgs&> _itemsChangedOnBackend;
    Engine::Action<const Brannic::CurrenciesChangedEventArgs&> _currenciesChangedOnBackend;
    Event<> _newItemsChanged;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
