#include "engine/scene/Assets.h"
#include "engine/text/Localization.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/inventory/WeaponSkinMaterials.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Inventory {
namespace {

using Id = InventoryItemId;
using WeaponId = Tarnwick::Inventory::WeaponId;

/// The manager with the game's own assets, and a profile as the service sends it.
class InventoryManagerTest : public GameTest {
  protected:
    InventoryManagerTest() {
        Assets::SetFolder("assets");
        SceneObject::CreateWith<Skerrow>("Service");
        for (const auto& definition : {"46001;3;30;;Origin", "46002;5;50;;Origin", "46003;4;40;;Origin",
                                       "11001;1;10;;origin", "71001;6;60;;Origin", "301;0;25;;Origin",
                                       "401;0;25;;Origin", "100;2;0;;Assistance", "101;3;0;;Assistance"}) {
            SkerrInventory::AddDefinition(definition);
        }
        SetItems({"1;46001;1", "2;101;1", "3;100;1", "4;46003;1", "5;11001;0", "6;46002;2", "7;301;2"});
        InventoryManager::InitializeInstance();
    }

    static void SetItems(JsonList items) {
        JsonMap inventory{{"list", std::move(items)}, {"currencies", JsonList{150, 20}}};
        Skerrow::Instance()->Profile().SetAll(JsonMap{{"inventory", std::move(inventory)}});
    }
    static InventoryManager& Manager() { return *InventoryManager::Instance(); }
};

TEST_F(InventoryManagerTest, ReadsWhatThePlayerOwns) {
    EXPECT_EQ(Manager().GetItems().size(), 7u);
    EXPECT_EQ(Manager().GetNewItemCount(), 2);
    EXPECT_TRUE(Manager().HasItem(Id::OriginCase));
    EXPECT_FALSE(Manager().HasItem(Id::OriginBox));
    EXPECT_EQ(Manager().GetEquippedBadgeId(), Id::MedalAssistanceSilver);  // the first one
    const auto skins = Manager().GetEquippedSkins();
    ASSERT_EQ(skins.size(), 1u);
    EXPECT_EQ(skins.at(WeaponId::M4)->Id(), Id::M4Tiger);  // the last one
    EXPECT_EQ(Manager().Coins(), 150);
    EXPECT_EQ(Manager().Gold(), 20);
}

TEST_F(InventoryManagerTest, ChangesOnlyTheStateOfTheGivenItem) {
    Manager().SetItemState("9", 1);
    Manager().SetItemState("5", 1);
    EXPECT_EQ(Manager().GetEquippedSkins().size(), 2u);
    EXPECT_EQ(Skerrow::Instance()->Profile().GetValue("inventory/list").AsList()[4].AsText(), "5;11001;1");

    int changes = 0;
    Manager().NewItemsChanged().Add([&] { changes++; });
    const auto items = Manager().GetItems();
    Manager().MarkSeen(items[0]);
    EXPECT_EQ(changes, 0);
    Manager().MarkSeen(items[5]);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Manager().GetNewItemCount(), 1);
}

TEST_F(InventoryManagerTest, KnowsColoursNamesAndPrices) {
    const auto settings = ResourceLoader::LoadSingle<InventorySettings>();
    const struct {
        Id id;
        Color color;
        const char* name;
    } cases[] = {
        {Id::M4Tiger, settings->GetRarityColor(ItemRarity::Epic), "M4 \"Tiger\""},
        {Id::MedalAssistanceBronze, settings->GetRarityColor(ItemRarity::Uncommon),
         "Medal \"Assistance Bronze\""},
        {Id::OriginCase, settings->CaseColor(), "Case \"Origin\""},
        {Id::OriginBox, settings->BoxColor(), "Box \"Origin\""},
        {Id::None, Color::Clear, "Unknown item"},
        {Id(12345), Color::Clear, "Unknown item"},
    };
    for (const auto& [id, color, name] : cases) {
        EXPECT_EQ(Manager().GetItemColor(id), color) << name;
        EXPECT_EQ(Manager().GetItemName(id), name);
    }
    Engine::Localization::SetLanguage("Spanish");
    EXPECT_EQ(Manager().GetItemName(Id::OriginCase), "Caja \"Origin\"");
    EXPECT_EQ(Manager().GetItemName(Id::MedalAssistanceBronze), "Medalla \"Asistencia de bronce\"");
    EXPECT_EQ(Manager().GetItemName(Id::M4Tiger), "M4 \"Tiger\"");
    EXPECT_EQ(Manager().GetItemName(Id::KnifeScratch), "Cuchillo \"Scratch\"");
    EXPECT_EQ(Manager().GetItemName(Id(12345)), "Objeto desconocido");
    const auto& crate = *SkerrInventory::Definitions().at(Id::OriginCase);
    EXPECT_EQ(Manager().GetPriceCurrency(crate), CurrencyType::Gold);
    EXPECT_FALSE(Manager().CanAfford(crate, 1));
    EXPECT_TRUE(Manager().CanAfford(crate, 0));
    EXPECT_TRUE(Manager().CanAfford(*SkerrInventory::Definitions().at(Id::M4Tiger), 1));
    EXPECT_FALSE(Manager().CanAfford(*SkerrInventory::Definitions().at(Id::M4Tiger), 100'000'000));
}

TEST_F(InventoryManagerTest, SortsCollectionsFromCommonToRare) {
    const auto idsOf = [](const auto& definitions) {
        std::vector<int> ids;
        for (const auto& definition : definitions) ids.push_back(definition->Id);
        return ids;
    };
    EXPECT_EQ(idsOf(Manager().GetCollectionSkins(ItemCollection::Origin)),
              (std::vector{11001, 46001, 46003, 46002}));
    EXPECT_EQ(idsOf(Manager().GetCollectionRareSkins(ItemCollection::Origin)),
              (std::vector{46001, 46003, 46002, 71001}));
    EXPECT_EQ(idsOf(Manager().GetCaseDefinitions()), (std::vector{301, 401}));
}

TEST_F(InventoryManagerTest, CraftingTakesExactlyTenItems) {
    const auto task = Manager().CraftAsync(Manager().GetItems());
    ASSERT_TRUE(task.IsCompleted());
    EXPECT_THROW(task.GetResult(), ArgumentError);
}

TEST_F(InventoryManagerTest, HasAnAssetForEveryItem) {
    for (const Id id : EnumValues<Id>()) {
        if (id == Id::None) continue;
        ASSERT_TRUE(Manager().HasDefinition(id)) << EnumName(id);
        EXPECT_TRUE(Manager().GetPreviewImage(id)) << EnumName(id);
    }
    for (const auto& skin : Manager().GetAllSkins()) {
        EXPECT_EQ(int(skin->Id()) / 1000, int(skin->WeaponId()));
        for (const auto& material :
             {WeaponSkinMaterials::LoadHigh(*skin), WeaponSkinMaterials::LoadMedium(*skin),
              WeaponSkinMaterials::LoadLow(*skin), WeaponSkinMaterials::LoadVeryLow(*skin)}) {
            EXPECT_TRUE(material->MainTexture()) << material->Name();
        }
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Inventory
