#include "tarnwick/inventory/WeaponSkinMaterials.h"
#include "tarnwick/main/SocialFixture.h"
#include "tarnwick/main/inventory/InventoryController.h"
#include "tarnwick/main/inventory/InventoryItemComparer.h"
#include "tarnwick/ui/Dialogs.h"

namespace Vornhelm::Tarnwick::Main::Inventory {
namespace {

template <class Fixture>
class InventoryFixture : public Fixture {
  protected:
    void OpenTab() {
        if (!InventoryManager::HasInstance()) InventoryManager::InitializeInstance();
        tab = this->template LoadTab<InventoryController>("Inventory");
        tab->Init();
        tab->Open();
        this->Frame(2);
    }
    Ref<SceneObject> Find(const std::string& path) const {
        return this->FindDescendant(*tab, path)->GetObject();
    }
    std::string Read(const std::string& path) const {
        return Find(path)->template GetComponent<Label>()->Text();
    }
    void TapOn(const std::string& path) {
        this->Tap(this->CenterOf(*Find(path)->GetTransform()));
        this->Frame();
    }

    /// Returns the visible tiles.
    template <class Tile = SkinItemView>
    std::vector<Ref<Tile>> Tiles() const {
        std::vector<Ref<Tile>> tiles = SceneObject::FindAllAnywhere<Tile>();
        std::erase_if(tiles, [](const Ref<Tile>& tile) { return !tile->GetObject()->IsActive(); });
        return tiles;
    }
    Ref<SkinItemView> TileOf(const std::string& name) const {
        for (const auto& tile : Tiles()) {
            if (tile->Name() == name) return tile;
        }
        throw Error("no tile shows " + name);
    }
    /// Returns the entries of the open menu.
    static std::vector<Ref<PopupItemView>> Offered() {
        auto lines = SceneObject::FindAllAnywhere<PopupItemView>();
        std::erase_if(lines, [](const Ref<PopupItemView>& line) { return !line->GetObject()->IsActive(); });
        return lines;
    }
    void Choose(const std::string& action) {
        for (const auto& line : Offered()) {
            if (line->Text()->Text() == action) return this->Tap(this->CenterOf(*line));
        }
        FAIL() << action << " is not offered";
    }

    Ref<InventoryController> tab;
};

// --- Without a service ---

class InventoryPagesTest : public InventoryFixture<SocialTest> {
  protected:
    InventoryPagesTest() {
        for (const char* const definition : {"46001;3;30;;Origin", "46003;4;40;;Origin", "11001;1;10;;Origin",
                                             "301;0;0;;Origin", "401;0;0;;Origin", "100;2;0;;Assistance"}) {
            SkerrInventory::AddDefinition(definition);
        }
    }
    void SetItems(JsonList items) {
        JsonMap inventory{{"list", std::move(items)}, {"currencies", JsonList{150, 20}}};
        service->Profile().SetAll(JsonMap{{"inventory", std::move(inventory)}});
        SkerrInventory::ItemsChanged().Raise();
    }
    void SetItemCount(int count) {
        JsonList items;
        for (int i = 1; i <= count; i++) items.push_back(Format("{0};11001;0", i));
        SetItems(std::move(items));
    }
    bool CanPress(const std::string& path) { return Find(path)->GetComponent<Button>()->IsInteractable(); }
};

TEST_F(InventoryPagesTest, NewItemsComeFirst) {
    InventoryManager::Items items;
    for (const char* const record : {"1;100;0", "2;11001;1", "3;46003;0", "4;401;0", "5;301;0", "6;11001;0",
                                     "7;100;2", "8;301;2", "9;401;2", "10;11001;2", "11;46001;2"}) {
        items.push_back(Skerrow::ParseInventoryItem(record));
    }
    InventoryItemComparer::SortDescending(items);
    std::string order;
    for (const auto& item : items) order += Engine::ToText(item->Id()) + " ";
    EXPECT_EQ(order, "11 10 8 9 7 5 4 3 2 6 1 ");
}

TEST_F(InventoryPagesTest, TurnsPagesAndStaysOnOneThatExists) {
    SetItemCount(0);
    OpenTab();
    const Ref<InventoryTabController> page = InventoryTabController::Instance();
    const int size = page->PageSize();
    EXPECT_EQ(size, 21);  // three rows of seven
    EXPECT_EQ(Tiles().size(), 0u);
    EXPECT_EQ(Read("ItemsPage/Pages/Count"), "Items: 0");
    EXPECT_FALSE(CanPress("ItemsPage/Pages/Next"));

    SetItemCount(size);
    EXPECT_FALSE(CanPress("ItemsPage/Pages/Next"));
    SetItemCount(2 * size + 1);
    TapOn("ItemsPage/Pages/Next");
    TapOn("ItemsPage/Pages/Next");
    EXPECT_EQ(page->Page(), 2);
    EXPECT_EQ(Tiles().size(), 1u);
    EXPECT_FALSE(CanPress("ItemsPage/Pages/Next"));
    EXPECT_THROW(page->NextPage(), InvalidOperationError);

    SetItemCount(2 * size);  // the last page is gone
    EXPECT_EQ(page->Page(), 1);
    EXPECT_EQ(Tiles().size(), std::size_t(size));
    SetItemCount(0);
    EXPECT_EQ(page->Page(), 0);
    EXPECT_FALSE(CanPress("ItemsPage/Pages/Previous"));
    EXPECT_THROW(page->PreviousPage(), InvalidOperationError);
}

TEST_F(InventoryPagesTest, PagesAdaptToAResizedWindow) {
    SetItemCount(60);
    SetScreen(960, 1080);
    OpenTab();
    EXPECT_EQ(Tiles().size(), 25u);
    SetScreen(1920, 1080);
    Frame(2);
    EXPECT_EQ(Tiles().size(), 15u) << "the open page did not adapt";
    tab->Close();
    tab->Open();
    EXPECT_EQ(Tiles().size(), 15u) << "the reopened page has a wrong number of rows";
}

TEST_F(InventoryPagesTest, ATapOnANewItemRemovesItsMark) {
    SetItems({"1;100;2", "2;46001;1"});
    OpenTab();
    int badge = tab->BadgeCount();
    EXPECT_EQ(badge, 1);
    tab->BadgeCountChanged().Add([&] { badge = tab->BadgeCount(); });
    Tap(CenterOf(*Tiles().at(0)));
    EXPECT_EQ(badge, 0);
    EXPECT_EQ(Offered().size(), 1u);
    TakePicture("ItemMenu");
}

TEST_F(InventoryPagesTest, ANewItemStaysInItsPlaceUntilThePageIsOpenedAgain) {
    const auto first = [&] { return Tiles().at(0)->Name(); };
    SetItems({"1;301;0", "2;11001;2"});
    OpenTab();
    const std::string newest = first();
    Tap(CenterOf(*Tiles().at(0)));
    SetItems({"1;301;0", "2;11001;0"});  // as the service reports it
    EXPECT_EQ(first(), newest);
    tab->Close();
    tab->Open();
    EXPECT_NE(first(), newest);
}

TEST_F(InventoryPagesTest, TenSkinsFromAnyPageCanBeSelectedForCrafting) {
    SetItemCount(30);
    OpenTab();
    const Ref<Craft::CraftController> craft = Craft::CraftController::Instance();
    const auto tapOnTile = [&](int index) {
        Tap(CenterOf(*Tiles<Craft::CraftItemView>().at(std::size_t(index))));
    };
    craft->Show(InventoryManager::Instance()->GetItems().at(4));
    Frame(2);
    EXPECT_EQ(Read("Craft/Pages/Count"), "Items: 30");  // the selected one is listed only once
    EXPECT_EQ(Read("Craft/Selected"), "Selected: 1 / 10");

    for (int i = 1; i < 9; i++) tapOnTile(i);
    TapOn("Craft/Pages/Next");
    tapOnTile(0);
    EXPECT_EQ(Read("Craft/Selected"), "Selected: 10 / 10");
    EXPECT_TRUE(CanPress("Craft/Action"));
    tapOnTile(1);  // an eleventh
    EXPECT_EQ(Read("Craft/Selected"), "Selected: 10 / 10");

    TapOn("Craft/Pages/Previous");
    tapOnTile(0);
    EXPECT_EQ(Read("Craft/Selected"), "Selected: 9 / 10");
    EXPECT_FALSE(CanPress("Craft/Action"));
    TakePicture("Craft");
}

TEST_F(InventoryPagesTest, TheShopClosesEvenIfThePurchaseFails) {
    AddTemplate<Dialogs>("UI/Dialogs");
    SetItems({});
    OpenTab();
    const Ref<BuyCaseController> shop = BuyCaseController::Instance();
    shop->Show(SkerrInventory::Definitions().at(InventoryItemId::OriginBox));
    Frame(2);
    TapOn("BuyCase/Panel/Buy");
    ASSERT_TRUE(RunUntil([] { return !Journal::TakeErrors().empty(); }));
    Frame();
    EXPECT_FALSE(shop->IsOpened());
}

TEST_F(InventoryPagesTest, ASkinCanBeInspectedFromAllSides) {
    SetItems({"1;46003;1", "2;401;0"});
    OpenTab();
    ASSERT_TRUE(RunUntil([] {
        EXPECT_FALSE(SceneObject::Find("Inspect")) << "the inspection screen already covers the menu";
        return bool(InspectController::Instance());
    }));
    const Ref<InspectController> screen = InspectController::Instance();
    const Ref<InspectRotation> rotation = screen->GetComponent<InspectRotation>();
    const Ref<Canvas> menu = root->GetComponent<Canvas>();
    const auto inspect = [&] {
        Tap(CenterOf(*Tiles().at(1)));
        Frame();
        Choose("Inspect");
    };
    inspect();
    EXPECT_FALSE(menu->IsEnabled());
    EXPECT_EQ(FindDescendant(*screen, "Canvas/Safe/Rarity")->GetComponent<Label>()->Text(), "EPIC");
    ASSERT_TRUE(RunUntil([&] { return bool(rotation->Target()); }));
    const Ref<Transform> weapon = rotation->Target();
    EXPECT_EQ(weapon->GetObject()->Name(), "M4");
    EXPECT_EQ(weapon->FindChild("Lod0Combined")->GetComponent<MeshRenderer>()->GetMaterial(),
              WeaponSkinMaterials::LoadHigh(
                  *InventoryManager::Instance()->GetSkinDefinition(InventoryItemId(46003))));

    Device::Current().kind = Device::Kind::Android;
    SetField(rotation, "_touchRate", 3.0f);
    Input::FeedTouch(1, TouchPhase::Began, {300, 300});
    Frame();
    Input::FeedTouch(1, TouchPhase::Moved, {310, 300});
    Frame();
    Device::Current().kind = Device::Kind::Desktop;
    EXPECT_NEAR(weapon->EulerAngles().y, 60, 0.1f);  // the side view was at 90
    Input::FeedTouch(1, TouchPhase::Ended, {310, 300});
    Frame();

    Tap(CenterOf(*FindDescendant(*screen, "Canvas/Safe/Close")));
    EXPECT_TRUE(menu->IsEnabled());
    EXPECT_FALSE(weapon->GetObject()->IsActive());
    inspect();
    EXPECT_TRUE(weapon->GetObject()->IsActive());  // at once, as it is already loaded
    EXPECT_NEAR(weapon->EulerAngles().y, 90, 0.1f);
    screen->Close();

    const auto& box = SkerrInventory::Definitions().at(InventoryItemId::OriginBox);
    EXPECT_THROW(screen->Inspect(box), InvalidCastError);
    EXPECT_FALSE(screen->IsOpened());
}

TEST_F(InventoryPagesTest, EverySkinHasItsModel) {
    SetItems({});
    SetScreen(960, 1080);
    OpenTab();
    ASSERT_TRUE(RunUntil([] { return bool(InspectController::Instance()); }));
    const Ref<InspectController> screen = InspectController::Instance();
    for (const auto& skin : Assets::LoadAll<SkinDefinition>("Items")) {
        SkerrInventory::AddDefinition(Format("{0};5;50;;Origin", std::int32_t(skin->Id())));
        // On a busy machine, a worker thread may take too long to read the texture.
        WeaponSkinMaterials::LoadHigh(*skin);
        screen->Inspect(SkerrInventory::Definitions().at(skin->Id()));
        const Ref<InspectRotation> rotation = screen->GetComponent<InspectRotation>();
        EXPECT_TRUE(RunUntil([&] { return bool(rotation->Target()); }));
        const Ref<MeshRenderer> model = rotation->Target()->GetObject()->FindInDescendants<MeshRenderer>();
        EXPECT_TRUE(model->GetMaterial() && model->GetMaterial()->MainTexture()) << skin->Name();
        EXPECT_LT(model->GetBounds().Size().x, 0.9f) << skin->Name() << " is too wide for the screen";
        TakePicture("Inspect" + skin->Name());
        screen->Close();
    }
}

// --- With the service: a new player ---

class InventoryServiceTest : public InventoryFixture<SocialServiceTest> {
  protected:
    InventoryServiceTest() {
        AddTemplate<Dialogs>("UI/Dialogs");
        OpenTab();
    }
    /// Selects all common skins that the player has.
    void ChooseTenToCraft() {
        Tap(CenterOf(*TileOf("G22 \"Pixel Camouflage\"")));
        Frame();
        Choose("Craft");
        Frame(2);
        for (std::size_t i = 1; i < 10; i++) Tap(CenterOf(*Tiles<Craft::CraftItemView>().at(i)));
    }
    void CraftThem() {
        TapOn("Craft/Action");
        EXPECT_TRUE(RunUntil([] { return !Craft::CraftController::Instance()->IsOpened(); }));
        Frame(2);
    }
};

TEST_F(InventoryServiceTest, SkinsCanBeEquippedAndUnequipped) {
    const auto isEquipped = [](InventoryItemId id) {
        for (const auto& [weapon, skin] : InventoryManager::Instance()->GetEquippedSkins()) {
            if (skin->Id() == id) return true;
        }
        return false;
    };
    const std::string name = "G22 \"Pixel Camouflage\"";
    Tap(CenterOf(*TileOf(name)));
    Frame();
    Choose("Equip");
    EXPECT_TRUE(RunUntil([&] { return !SceneObject::FindAnywhere<UI::Dialog>(); }));
    EXPECT_TRUE(isEquipped(InventoryItemId::G22PixelCamouflage));
    EXPECT_TRUE(isEquipped(InventoryItemId::AKRSport));  // another weapon's skin

    Tap(CenterOf(*TileOf("AKR \"Sport\"")));
    Frame();
    Choose("Unequip");
    EXPECT_TRUE(RunUntil([&] { return !SceneObject::FindAnywhere<UI::Dialog>(); }));
    EXPECT_FALSE(isEquipped(InventoryItemId::AKRSport));
}

TEST_F(InventoryServiceTest, TheStripStopsAtTheItemFromTheService) {
    const Ref<RouletteView> strip = Find("OpenCase/Strip")->GetComponent<RouletteView>();
    SetField(strip, "_cycleMinTime", 0.3f);
    SetField(strip, "_cycleMaxTime", 0.4f);
    Tap(CenterOf(*TileOf("Case \"Origin\"")));
    Frame();
    Choose("Open");
    Frame(2);
    ASSERT_TRUE(RunUntil([] { return bool(InspectController::Instance()); }));
    Tap(CenterOf(*Find("OpenCase/Contents")->GetTransform()->Child(1)));  // one of its possible contents
    EXPECT_TRUE(InspectController::Instance()->IsOpened());
    InspectController::Instance()->Close();

    TapOn("OpenCase/Action");
    EXPECT_TRUE(strip->IsSpinning());
    TapOn("OpenCase/Close");  // does nothing while the strip is moving
    TakePicture("OpenCase");
    std::string stoppedAt;
    EXPECT_TRUE(RunUntil([&] {
        if (strip->IsSpinning()) stoppedAt = strip->MiddleName();
        return !strip->IsSpinning();
    }));
    Frame(2);

    EXPECT_FALSE(InventoryManager::Instance()->HasItem(InventoryItemId::OriginCase));
    const auto items = InventoryManager::Instance()->GetItems();
    const auto won = std::ranges::max_element(items, {}, [](const auto& item) { return item->Id(); });
    EXPECT_EQ(stoppedAt, (*won)->Definition()->Name);
    EXPECT_TRUE(InspectController::Instance()->IsOpened()) << "the new item is not shown";
    EXPECT_EQ(
        FindDescendant(*InspectController::Instance(), "Canvas/Safe/Name")->GetComponent<Label>()->Text(),
        (*won)->Definition()->Name);
}

TEST_F(InventoryServiceTest, TenSkinsBecomeABetterOne) {
    const auto countOf = [](ItemRarity rarity) {
        return std::ranges::count_if(InventoryManager::Instance()->GetSkinItems(), [&](const auto& item) {
            return InventoryExtension::GetRarity(*item->Definition()) == rarity;
        });
    };
    ChooseTenToCraft();
    const auto better = countOf(ItemRarity::Uncommon);
    ASSERT_TRUE(RunUntil([] { return bool(InspectController::Instance()); }));
    CraftThem();
    EXPECT_TRUE(InspectController::Instance()->IsOpened());
    EXPECT_EQ(countOf(ItemRarity::Common), 0);
    EXPECT_EQ(countOf(ItemRarity::Uncommon), better + 1);
    TakePicture("Crafted");
}

TEST_F(InventoryServiceTest, EquippedSkinsAreMarkedOnTheCraftingScreen) {
    const auto isWorn = [] {
        return InventoryManager::Instance()->GetEquippedSkins().contains(InventoryManager::WeaponId::G22);
    };
    Tap(CenterOf(*TileOf("G22 \"Pixel Camouflage\"")));
    Frame();
    Choose("Equip");
    EXPECT_TRUE(RunUntil([&] { return isWorn() && !SceneObject::FindAnywhere<UI::Dialog>(); }));
    ChooseTenToCraft();
    const auto marked = [](const Ref<Craft::CraftItemView>& tile) {
        return FindDescendant(*tile, "Equipped")->GetObject()->IsActive();
    };
    EXPECT_EQ(std::ranges::count_if(Tiles<Craft::CraftItemView>(), marked), 1);
    TakePicture("CraftWorn");
    CraftThem();
    EXPECT_FALSE(isWorn());
}

TEST_F(InventoryServiceTest, KeepsTheSkinsIfTheServiceRefusesToCraft) {
    ChooseTenToCraft();
    const auto skins = InventoryManager::Instance()->GetSkinItems();
    const int account = std::stoi(service->GetLocalPlayer()->Id());
    store.Items().Remove(account, skins.at(0)->Id());  // gone since the list was shown
    CraftThem();
    TakePicture("NotCrafted");
    const Ref<UI::Dialog> alert = SceneObject::FindAnywhere<UI::Dialog>();
    EXPECT_EQ(FindDescendant(*alert, "Panel/Text")->GetComponent<Label>()->Text(),
              *LocalizationTerms::Service::OperationFailed());
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    EXPECT_TRUE(store.Items().Find(account, skins.at(1)->Id()));
}

TEST_F(InventoryServiceTest, ReportsARefusedPurchaseOnlyOnce) {
    const Ref<BuyCaseController> shop = BuyCaseController::Instance();
    shop->Show(SkerrInventory::Definitions().at(InventoryItemId::M4Tiger));  // the shop sells no skins
    Frame(2);
    TapOn("BuyCase/Panel/Buy");
    // The only dialog is the service's notice, which gives the reason.
    const auto isTold = [] {
        const auto dialogs = OpenDialogs();
        return dialogs.size() == 1 &&
               FindDescendant(*dialogs[0], "Panel/Text")->GetComponent<Label>()->Text() ==
                   LocalizationTerms::Service::Notice(2);
    };
    EXPECT_TRUE(RunUntil(isTold));
    Frame(2);
    EXPECT_TRUE(isTold());
    EXPECT_FALSE(shop->IsOpened());
}

TEST_F(InventoryServiceTest, BoxesCostCoinsAndCoinsCostGold) {
    const InventoryManager& manager = *InventoryManager::Instance();
    const auto showBox = [&] {
        tab->OpenShopTab();
        Frame(2);
        Tap(CenterOf(*Tiles<ShopItemView>().at(0)));
        Frame();
        Choose("Buy");
        Frame(2);
    };
    const auto setCount = [&](int count) {
        Find("BuyCase/Panel/Count")->GetComponent<IntSlider>()->SetValue(count);
    };
    showBox();
    TakePicture("BuyCase");
    EXPECT_EQ(Read("BuyCase/Panel/Cost"), "100");
    // Players pay the price that they see, even if they buy before they leave the text box.
    const Ref<TextInput> typed = Find("BuyCase/Panel/Count")->FindInDescendants<TextInput>();
    typed->Focus();
    Input::Feed(Key::Backspace, true);
    Input::FeedText("7");
    Frame();
    EXPECT_EQ(typed->Text(), "7");
    EXPECT_EQ(Read("BuyCase/Panel/Cost"), "700");
    TapOn("BuyCase/Panel/Buy");
    EXPECT_TRUE(RunUntil([&] { return !BuyCaseController::Instance()->IsOpened(); }));
    EXPECT_EQ(manager.Coins(), 300);
    EXPECT_EQ(Read("Balances/Coins/Amount"), "300");
    EXPECT_EQ(Tiles().size(), 21u);  // of 22; the page with the player's items has opened

    showBox();
    setCount(4);
    EXPECT_TRUE(Find("BuyCase/Panel/NotEnough")->IsActive());
    TapOn("BuyCase/Panel/Buy");
    Frame();
    TakePicture("GetCoins");
    EXPECT_EQ(Read("GetCoins/Panel/Shortfall"), "You need <color=#f2c14e>100</color> more");
    TapOn("GetCoins/Panel/Pack");
    EXPECT_TRUE(RunUntil([&] { return !CoinCurrencyController::Instance()->IsOpened(); }));
    EXPECT_EQ(manager.Coins(), 400);
    EXPECT_EQ(manager.Gold(), 490);
    EXPECT_FALSE(Find("BuyCase/Panel/NotEnough")->IsActive());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Inventory
