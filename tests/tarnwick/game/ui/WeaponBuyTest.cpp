#include <map>
#include <set>

#include "tarnwick/game/defuse/DefuseController.h"
#include "tarnwick/game/ui/buy/WeaponBuyButton.h"
#include "tarnwick/game/ui/buy/WeaponBuyView.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/ui/UiFixture.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// Sells weapons like a defuse match, but to a player without a character.
class Shop : public Defuse::DefuseController {
    REFLECTED(Shop, DefuseController)

  public:
    void Open() { LoadWeaponParameters(); }
    void BuyWeapon(const Inventory::WeaponParameters& weapon) override {
        PlayerProps::AddMoney(GetLocalRoomPlayer(), -weapon.Cost());
        bought += weapon.DisplayName() + " ";
    }
    std::string bought;

  protected:
    std::vector<Inventory::WeaponId> GetWeaponIds() const override { return GameController::GetWeaponIds(); }
};
FIELDS(Shop)

namespace {

using Inventory::WeaponId;

class WeaponBuyTest : public RoomTestOn<UiTest> {
  protected:
    void SetUp() override {
        EnterRoom("room");
        Main::Inventory::InventoryManager::InitializeInstance();
        shop->Open();
        view->Hide();
        view->SetMoneyMode(true);
        view->Bind(shop);
        view->SetCloseHandler({view.Get(), &View::Hide});
        view->SetTimeLeft(9.9f);
    }
    /// Returns the texts of the label with that name in all visible rows.
    std::string Read(const char* rows, const char* label) {
        std::string texts;
        for (const Ref<Transform>& row : FindDescendant(*view, rows)->Children()) {
            if (row->GetObject()->IsActive())
                texts += FindDescendant(*row, label)->GetComponent<Label>()->Text() + ", ";
        }
        return texts;
    }
    /// Taps the row that shows this name. The first row is an inactive template.
    void TapRow(const char* rows, const std::string& name) {
        for (const Ref<Transform>& row : FindDescendant(*view, rows)->Children()) {
            if (!row->GetObject()->IsActive() ||
                FindDescendant(*row, "Name")->GetComponent<Label>()->Text() != name)
                continue;
            return Tap(CenterOf(*row));
        }
        FAIL() << "there is no " << name;
    }
    int CostOf(Inventory::WeaponId id) const { return shop->GetWeaponParameters(id)->Cost(); }
    static void SetMoney(int amount) { PlayerProps::SetMoney(RoomService::Client().LocalPlayer(), amount); }
    std::string Money() { return FindDescendant(*view, "Safe/Own/Money")->GetComponent<Label>()->Text(); }

    Ref<Shop> shop = SceneObject::CreateWith<Shop>("Shop");
    Ref<WeaponBuyView> view = AddTemplate<WeaponBuyView>("UI/Match/WeaponBuy");
};

TEST_F(WeaponBuyTest, TwoTapsBuyAWeaponAndTheMenuStaysOpen) {
    SetMoney(CostOf(WeaponId::M4) + 100);
    view->Show();
    Frame(2);
    EXPECT_EQ(Read("Safe/Categories", "Name"), "Pistols, Heavy, SMGs, Rifles, ");
    EXPECT_TRUE(Read("Safe/Weapons", "Name").starts_with("G22, ")) << "the pistols are not shown first";
    TapRow("Safe/Categories", "Rifles");
    TapRow("Safe/Weapons", "M4");
    EXPECT_EQ(shop->bought, "M4 ");
    EXPECT_EQ(Money(), "$ 100");
    TakePicture("buy");
    for (int i = 0; i < 12; i++) Frame(1, 0.1f);
    EXPECT_TRUE(view->IsShown());
}

TEST_F(WeaponBuyTest, WeaponDetailsAreNotCutOff) {
    SetMoney(0);
    view->Show();
    Frame(2);
    TapRow("Safe/Categories", "Rifles");
    for (const int width : {720, 1200}) {  // a tablet and a wide phone
        SetScreen(width, 540);
        for (const char* language : {"Spanish", "English"}) {
            Localization::SetLanguage(language);
            TapRow("Safe/Weapons", "AWM");  // has the longest range
            Frame(2);
            ExpectWholeTexts(*FindDescendant(*view, "Safe/Details/Gun"));
        }
    }
}

TEST_F(WeaponBuyTest, OffersEveryGunTheCheapestFirst) {
    std::map<std::string, int> costs;
    for (const auto& weapon : shop->GetAllWeaponParameters()) costs[weapon->DisplayName()] = weapon->Cost();
    view->Show();
    Frame(2);
    std::set<std::string> offered;
    for (const char* category : {"Pistols", "Heavy", "SMGs", "Rifles"}) {
        TapRow("Safe/Categories", category);
        int cheapest = 0;
        for (const std::string& name : Split(Read("Safe/Weapons", "Name"), ", ")) {
            if (name.empty()) continue;  // after the last comma
            offered.insert(name);
            EXPECT_GE(costs[name], cheapest) << name;
            cheapest = costs[name];
        }
        TakePicture(std::string("buy") + category);
    }
    for (const auto& weapon : shop->GetAllWeaponParameters()) {
        if (weapon.As<Inventory::Gun::GunParameters>()) EXPECT_TRUE(offered.contains(weapon->DisplayName()));
    }
}

TEST_F(WeaponBuyTest, WeaponsThatAreTooExpensiveShowTheMissingMoney) {
    SetMoney(CostOf(WeaponId::Deagle) - 100);
    view->Show();
    Frame(2);
    TapRow("Safe/Weapons", "Deagle");
    EXPECT_EQ(FindDescendant(*view, "Safe/Details/Missing")->GetComponent<Label>()->Text(),
              "You need $ 100 more");
    TakePicture("expensive");
    TapRow("Safe/Weapons", "G22");
    EXPECT_EQ(shop->bought, "G22 ");
    // The menu stays open, so that the player can buy more.
    Frame(1, 0.1f);
    TapRow("Safe/Categories", "Pistols");
    for (int i = 0; i < 12; i++) Frame(1, 0.1f);
    EXPECT_TRUE(view->IsShown());
    view->Hide();
    view->Show();
    EXPECT_FALSE(FindDescendant(*view, "Safe/Details")->GetObject()->IsActive());
}

TEST_F(WeaponBuyTest, OneKeyOpensAndClosesTheMenu) {
    const Ref<WeaponBuyButton> button = AddTemplate<WeaponBuyButton>("UI/Match/WeaponBuyButton");
    button->GetTransform()->SetAsFirstSibling();  // the open menu covers it
    button->SetClickHandler({view.Get(), &WeaponBuyView::Show});
    for (const bool isOpen : {true, false, true}) {
        Input::Feed(Key::B, true);
        Frame(2);
        Input::Feed(Key::B, false);
        Frame(2);
        EXPECT_EQ(view->IsShown(), isOpen);
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
