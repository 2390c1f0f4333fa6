#include "engine/physics/BoxCollider.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponTakeController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"
#include "tarnwick/weapons/gun/GunController.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Inventory;

namespace {

/// A player with an M4 in hand, standing on a floor. Nothing has been dropped yet.
class WeaponDrops : public Player::PlayerTest {
  protected:
    void SetUp() override {
        Main::Inventory::InventoryManager::InitializeInstance();  // knows the skins
        PlayerTest::SetUp();
        const auto floor = SceneObject::CreateWith<BoxCollider>("Floor");
        floor->SetSize({60, 2, 60});
        floor->GetTransform()->SetPosition({0, -1, 0});
        pool->RegisterPrefab<WeaponDropManager>();
        floor->StartRoutine(WeaponDropManager::PrepareDrops(
            WeaponResources::LoadParametersOfIds({WeaponId::M4, WeaponId::G22})));
        ASSERT_TRUE(RunUntil([] { return WeaponDropManager::HasInstance(); }));
        drops = WeaponDropManager::Instance();
        Spawn();
    }
    void Spawn() {
        PlayerTest::Spawn();
        weaponry = players->LocalPlayer()->WeaponryController();
        weaponry->SetWeaponById(WeaponId::M4, WeaponSetMode::SetAndTake);
    }

    Ref<Gun::GunController> Gun() const { return weaponry->CurrentWeapon().As<Gun::GunController>(); }
    bool HasM4() const { return weaponry->HasWeapon(WeaponId::M4); }
    std::vector<int> Numbers() const {
        std::vector<int> numbers;
        for (const auto& drop : drops->ActiveDrops()) numbers.push_back(drop->DropId());
        return numbers;
    }
    bool WaitForAnswer() {
        return RunUntil([&] { return !drops->RequestPending(); });
    }
    void Throw() {
        weaponry->DropSlot(WeaponIdExtension::PrimarySlot);
        ASSERT_TRUE(WaitForAnswer());
    }

    // --- The guest ---

    void Call(const std::string& name, const Realtime::Value& argument) {
        guest.client.Call(guest.object, name, {argument}, true);
    }
    int32_t GuestView() const { return guest.client.LocalPlayer()->ActorNumber() * 1000 + 1; }
    WeaponDropMessage GuestDrop() const {
        WeaponDropMessage message;
        message.WeaponId = WeaponId::G22;
        message.Position = {-5, 1, 0};
        message.DropperViewId = GuestView();
        return message;
    }

    Ref<WeaponDropManager> drops;
    Ref<WeaponryController> weaponry;
    Guest guest;
};

}  // namespace

TEST_F(WeaponDrops, DroppedWeaponsKeepTheirSkinAndRounds) {
    using Skin = Main::Inventory::InventoryItemId;
    weaponry->SetWeapon(WeaponManager::Instance()->Get(WeaponId::M4, Skin::M4Tiger),
                        WeaponSetMode::SetAndTake);
    ASSERT_TRUE(RunUntil([&] { return Numbers() == std::vector<int>{0}; }))
        << "the gun without a skin did not fall";
    drops->ClearAll();
    ASSERT_TRUE(RunUntil([&] { return Numbers().empty(); }));
    Gun()->SetMagazineAmmo(7);
    Gun()->SetReserveAmmo(31);
    const float height = weaponry->EyePosition().y;
    Throw();
    EXPECT_FALSE(HasM4());
    ASSERT_EQ(Numbers(), std::vector<int>{0});
    const auto drop = drops->GetDrop(0);
    const auto look = [&] { return drop->LodGroup()->Renderers()[0]->Materials()[0]->Name(); };
    EXPECT_TRUE(RunUntil([&] { return look().starts_with("M4Tiger"); })) << look();
    Frame(150, 0.02f);
    const Vector3 place = drop->CachedTransform()->Position();
    EXPECT_GT((place - start).Length(), 1.5f) << "the gun was not thrown";
    EXPECT_LT(place.y, height / 4);
    EXPECT_GT(place.y, 0);

    players->LocalPlayer()->CachedTransform()->SetPosition({place.x, 0, place.z});
    ASSERT_TRUE(RunUntil([&] { return HasM4(); }));
    EXPECT_EQ(Numbers(), std::vector<int>());
    EXPECT_EQ(Gun()->SkinId(), Skin::M4Tiger);
    EXPECT_EQ(Gun()->MagazineAmmo(), 7) << "the gun does not have its rounds any more";
    EXPECT_EQ(Gun()->ReserveAmmo(), 31);
}

TEST_F(WeaponDrops, WeaponsDroppedAtAWallStayOnThePlayersSide) {
    const float face = start.x + 0.35f;  // the player leans on it, and the gun reaches through
    for (const float thickness : {0.2f, 0.08f}) {
        const auto wall = SceneObject::CreateWith<BoxCollider>("Wall");
        wall->SetSize({thickness, 4, 8});
        wall->GetTransform()->SetPosition({face + thickness / 2, 2, 0});
        Throw();
        Frame(80, 0.02f);  // too short to pick it up again
        EXPECT_LT(drops->ActiveDrops().back()->CachedTransform()->Position().x, face) << thickness;
        Destroy(wall->GetObject());
        weaponry->SetWeaponById(WeaponId::M4, WeaponSetMode::SetAndTake);
    }
}

TEST_F(WeaponDrops, TheFirstPlayerToAskGetsTheWeapon) {
    LetIn(guest);
    guest.client.Call(*guest.client.Instantiate("Tr_r1", start, {}), "InstantiateViaServer",
                      {100, 0, false, false, 0.0f}, true);
    Throw();
    DeliverTo(guest);
    WeaponTakeMessage take;
    take.TakerViewId = GuestView();
    const int before = guest.object.calls;
    Call("TakeViaServer", WriteMessage(take));
    for (int i = 0; i < 30'000 && guest.object.calls == before; i++) {
        guest.client.Update();  // until the server has the request, which the game does not know about yet
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    drops->Take(0);
    EXPECT_TRUE(drops->RequestPending());
    ASSERT_TRUE(WaitForAnswer());
    EXPECT_FALSE(HasM4());
    EXPECT_EQ(Numbers(), std::vector<int>());
}

TEST_F(WeaponDrops, AWeaponRequestedJustBeforeDeathFallsAgain) {
    Throw();
    drops->Take(0);
    players->LocalPlayer()->DestroyPlayer();
    ASSERT_TRUE(WaitForAnswer());
    ASSERT_TRUE(RunUntil([&] { return Numbers() == std::vector<int>{1}; }));
    Spawn();
    EXPECT_EQ(drops->GetDrop(1)->WeaponId(), WeaponId::M4);

    weaponry->DropAll(Vector3::Zero);
    weaponry->DropAll(Vector3::Zero);
    EXPECT_TRUE(RunUntil([&] { return Numbers().size() == 2; }))
        << "the player's gun did not fall exactly once";
}

TEST_F(WeaponDrops, APickupDoesNotReplaceAWeaponBoughtInTheMeantime) {
    Throw();
    drops->Take(0);
    weaponry->SetWeaponById(WeaponId::M4, WeaponSetMode::SetAndTake);  // bought
    const auto bought = Gun();
    ASSERT_TRUE(WaitForAnswer());
    ASSERT_TRUE(RunUntil([&] { return Numbers() == std::vector<int>{1}; }));
    EXPECT_EQ(Gun(), bought);
}

TEST_F(WeaponDrops, DropsAreRemovedForANewRound) {
    Throw();
    weaponry->SetWeaponById(WeaponId::M4, WeaponSetMode::SetAndTake);
    drops->ClearAll();
    weaponry->DropSlot(WeaponIdExtension::PrimarySlot);  // reaches the others after the clearing
    ASSERT_TRUE(WaitForAnswer());
    ASSERT_TRUE(RunUntil([&] { return Numbers().empty(); }));
    Frame(20);
    EXPECT_EQ(Numbers(), std::vector<int>());
    weaponry->SetWeaponById(WeaponId::M4, WeaponSetMode::SetAndTake);
    Throw();
    EXPECT_EQ(Numbers(), std::vector<int>{0});
}

TEST_F(WeaponDrops, ModifiedClientsCannotTamperWithDrops) {
    LetIn(guest);
    Throw();
    const int32_t victim = weaponry->NetworkView()->ViewId();

    WeaponTakeMessage forced;
    forced.TakerViewId = victim;
    Call("TakeViaServer", WriteMessage(forced));
    Call("TakeViaServer", Bytes{1});
    Call("DropViaServer", Bytes{});
    WeaponDropMessage drop = GuestDrop();
    drop.DropperViewId = victim;
    Call("DropViaServer", WriteMessage(drop));
    for (const auto id : {WeaponId::AWM, WeaponId::Bomb, WeaponId(200)}) {  // not in this match
        drop = GuestDrop();
        drop.WeaponId = id;
        Call("DropViaServer", WriteMessage(drop));
    }
    drop = GuestDrop();
    drop.Position = {0, 1e30f, 0};
    Call("DropImmediatelyViaServer", WriteMessage(drop));
    Call("ClearViaServer", 77);  // only the master client may
    ReceiveFrom(guest);
    EXPECT_EQ(Journal::TakeErrors().size(), 8u);
    EXPECT_EQ(Numbers(), std::vector<int>{0});
    EXPECT_FALSE(HasM4());

    drop = GuestDrop();
    drop.MagazineAmmo = 30000;
    for (int i = 0; i < 500; i++) Call("DropImmediatelyViaServer", WriteMessage(drop));
    ReceiveFrom(guest);
    EXPECT_EQ(int(Numbers().size()), 1 + WeaponDropManager::MaxDropsPerPlayer);
    Journal::TakeErrors();

    drops->Take(5);
    ASSERT_TRUE(WaitForAnswer());
    weaponry->TakeWeapon(WeaponIdExtension::PistolSlot);
    EXPECT_EQ(Gun()->MagazineAmmo(), 17) << "the magazine does not contain as many rounds as fit";
}
