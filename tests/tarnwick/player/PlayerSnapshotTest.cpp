#include "tarnwick/player/sync/PlayerSnapshot.h"

#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/BipedMap.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using namespace Vornhelm::Tarnwick::Inventory;

namespace {

class PlayerSnapshots : public GameTest {
  protected:
    PlayerSnapshots() {
        weaponry.CurrentSlot = 3;
        weaponry.Slots = {MakeSlot(1, WeaponId::AKR, 0), MakeSlot(3, WeaponId::Knife, 12)};
        weaponry.CurrentWeaponType = WeaponType::Knife;
        weaponry.CurrentWeapon = WeaponSnapshotRegistry::CreateWeaponSnapshot(WeaponType::Knife);
    }

    static WeaponSlotState MakeSlot(uint8_t slot, WeaponId weapon, int skin) {
        WeaponSlotState state;
        state.Slot = slot;
        state.WeaponId = weapon;
        state.SkinId = Main::Inventory::InventoryItemId(skin);
        return state;
    }

    WeaponrySnapshot weaponry;
};

}  // namespace

TEST_F(PlayerSnapshots, WeaponsHaveAFixedFormat) {
    Bytes expected{2, 3,                 // number of slots, the one in hand
                   1, 44, 0,  0, 0, 0,   //
                   3, 71, 12, 0, 0, 0,   //
                   3, 0,  0,  0, 0, 0};  // weapon, no kit
    EXPECT_EQ(WriteMessage(weaponry), expected);

    weaponry.KitType = WeaponType::DefuseKit;
    weaponry.KitWeaponId = WeaponId::DefuseKit;
    weaponry.Kit = WeaponSnapshotRegistry::CreateWeaponSnapshot(WeaponType::DefuseKit);
    WeaponrySnapshot read;
    read.Time = 5;
    const auto receive = [&] {
        const Bytes bytes = WriteMessage(weaponry);
        MessageReader reader(bytes);
        read.Deserialize(reader);
    };
    receive();
    ASSERT_TRUE(read.Kit);
    EXPECT_EQ(read.Kit->Time, 5);
    EXPECT_EQ(read.CurrentWeapon->Time, 5);
    EXPECT_EQ(read.FindCurrentSlotState()->WeaponId, WeaponId::Knife);
    weaponry.Kit = nullptr;
    receive();
    EXPECT_FALSE(read.Kit) << "the kit of the last snapshot was kept";
}

TEST_F(PlayerSnapshots, ImpossibleWeaponsAreRefused) {
    const Bytes good = WriteMessage(weaponry);
    const struct {
        size_t place;
        uint8_t value;
        const char* what;
    } cases[] = {{0, 200, "more slots than bytes"},     {1, 2, "an empty slot in hand"},
                 {3, 40, "an unknown weapon"},          {14, 0, "nothing in hand"},
                 {14, 99, "an unknown kind of weapon"}, {19, 99, "an unknown kind of kit"},
                 {2, 2, "a rifle among the pistols"},   {14, 1, "a knife that shoots"}};
    for (const auto& [place, value, what] : cases) {
        Bytes bad = good;
        bad[place] = value;
        EXPECT_THROW(ReadMessage<WeaponrySnapshot>(bad), ArgumentError) << what;
    }
    WeaponrySnapshot loaded = weaponry;
    loaded.Slots.push_back(MakeSlot(1, WeaponId::M4, 0));
    EXPECT_THROW(ReadMessage<WeaponrySnapshot>(WriteMessage(loaded)), ArgumentError)
        << "two rifles were accepted";
    weaponry.CurrentWeapon = nullptr;
    EXPECT_FALSE(weaponry.CanBeSent());
    EXPECT_THROW(WriteMessage(weaponry), InvalidOperationError);
}

TEST_F(PlayerSnapshots, AllPartsShareOneTime) {
    PlayerSnapshot snapshot;
    snapshot.Time = 3;
    *snapshot.Weaponry = weaponry;
    snapshot.Movement->Position = {7, 8, 9};
    snapshot.Animation->State.Layers.resize(1);
    snapshot.Aim->State.TwistAngle = 4;
    const Bytes bytes = WriteMessage(snapshot);
    EXPECT_EQ(bytes.size(), 4u + 42 + (2 + 15) + (60 + 4 + 2 * 5 + 4) + 20);

    const auto read = ReadMessage<PlayerSnapshot>(bytes);
    EXPECT_EQ(read.Movement->Position, Vector3(7, 8, 9));
    EXPECT_EQ(read.Aim->State.TwistAngle, 4);
    EXPECT_EQ(read.Animation->State.Layers[0].Time, 3);
    for (const float time : {read.Movement->Time, read.Aim->Time, read.Weaponry->CurrentWeapon->Time}) {
        EXPECT_EQ(time, 3);
    }
    EXPECT_THROW(ReadMessage<PlayerSnapshot>(Bytes(bytes.begin(), bytes.end() - 1)), OutOfRangeError);
}

TEST_F(PlayerSnapshots, ImpossibleMovementIsRefused) {
    PlayerSnapshot snapshot;
    *snapshot.Weaponry = weaponry;
    Movement::MovementSnapshot& movement = *snapshot.Movement;
    const auto isRefused = [&] {
        const Bytes bytes = WriteMessage(snapshot);
        movement = {};
        try {
            ReadMessage<PlayerSnapshot>(bytes);
            return false;
        } catch (const OutOfRangeError&) {
            return true;
        }
    };
    EXPECT_FALSE(isRefused());
    movement.Position = {0, 3e38f, 3e38f};
    EXPECT_TRUE(isRefused());
    movement.Velocity = {0, -1e4f, 0};
    EXPECT_TRUE(isRefused());
    movement.State = Movement::MovementStateId(9);
    EXPECT_TRUE(isRefused());
}

TEST_F(PlayerSnapshots, AnInputWithoutASlotTakesFourMoreBytes) {
    WeaponryInput input;
    EXPECT_EQ(WriteMessage(input).size(), 11u);
    input.TakeSlot = 2;
    EXPECT_EQ(WriteMessage(input).size(), 7u);
}
