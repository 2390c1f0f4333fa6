#include "tarnwick/player/hit/HitManager.h"

#include "tarnwick/core/GameFixture.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/hit/HitEventsListener.h"
#include "tarnwick/player/hit/HitRecord.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using namespace Vornhelm::Tarnwick::Player::Hit;
using Game::Team;
using Bone = BipedMap::Bone;

namespace {

class Witness : public Component, public HitEventsListener {
    REFLECTED(Witness, Component)

  public:
    void OnHitEvent(const HitRecord& record) override {
        hits.push_back(record);
        if (throws) throw InvalidOperationError("a broken view");
    }
    void OnSuicideEvent(const RoomPlayer&) override { suicides++; }
    std::vector<HitRecord> hits;
    int suicides = 0;
    bool throws = false;
};
FIELDS(Witness)

class HitRule : public GameTest {
  protected:
    HitRule() { manager->AddHitListener(witness); }

    static RoomPlayer MakePlayer(int number, Team team, int armor = 100, bool hasHelmet = false) {
        const auto player =
            std::make_shared<Realtime::Player>(number, false, Realtime::MakeTable({{"team", team}}));
        PlayerPropertyKeys::SetHealth(player, 100);
        PlayerPropertyKeys::SetArmor(player, armor);
        PlayerPropertyKeys::SetHelmet(player, hasHelmet);
        return player;
    }
    static HitData MakeHit(const std::vector<std::pair<Bone, int>>& bones) {
        HitData data;
        data.WeaponId = Inventory::WeaponId::M4;
        for (const auto& [bone, damage] : bones) {
            HitMessage& hit = data.BoneHits.emplace_back();
            hit.Bone = bone;
            hit.Damage = damage;
            hit.ArmorPenetration = 50;
        }
        return data;
    }
    bool Shoot(const RoomPlayer& by, const RoomPlayer& at, const HitData& data,
               bool isFromBeforeJoin = false) {
        return manager->Hit(by, at, 7, isFromBeforeJoin, data, [this](const HitRecord&) { applied++; });
    }

    const Ref<HitManager> manager = HitManager::Instance();
    const Ref<Witness> witness = SceneObject::CreateWith<Witness>("Witness");
    const RoomPlayer shooter = MakePlayer(1, Team::Tr);
    int applied = 0;
};

}  // namespace

TEST_F(HitRule, ArmourStopsPartOfTheDamage) {
    const struct {
        const char* what;
        std::vector<std::pair<Bone, int>> bones;
        int armor;
        bool hasHelmet;
        int health, armorAfter, damage;
    } cases[] = {
        {"chest", {{Bone::Spine2, 40}}, 100, false, 80, 80, 20},
        {"chest, twice", {{Bone::Spine2, 40}, {Bone::Spine2, 40}}, 100, false, 70, 50, 30},
        {"bare head", {{Bone::Head, 100}}, 100, false, 0, 100, 100},
        {"head with a helmet", {{Bone::Neck, 100}}, 100, true, 50, 50, 50},
        {"leg", {{Bone::LeftCalf, 30}}, 100, false, 70, 100, 30},
        {"too little armour", {{Bone::Spine2, 300}}, 20, false, 0, 0, 280},
        {"no bone", {}, 30, false, 100, 30, 0},
        {"more than an int can hold",
         {{Bone::LeftFoot, 2000000000}, {Bone::Hip, 2000000000}},
         0,
         true,
         0,
         0,
         1000000000},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        const RoomPlayer victim = MakePlayer(2, Team::Ct, test.armor, test.hasHelmet);
        EXPECT_TRUE(Shoot(shooter, victim, MakeHit(test.bones)));
        EXPECT_EQ(PlayerPropertyKeys::Health(victim), test.health);
        EXPECT_EQ(PlayerPropertyKeys::Armor(victim), test.armorAfter);
        EXPECT_EQ(witness->hits.back().Damage, test.damage);
        EXPECT_EQ(PlayerPropertyKeys::DeathTime(victim), test.health == 0 ? 7 : 0);
    }
}

TEST_F(HitRule, ExtremeValuesNeverHeal) {
    const int most = std::numeric_limits<int>::max();
    for (const int first : {0, 1, 1000, most - 1, most}) {
        for (const int second : {0, 1, most}) {
            for (const float penetration : {-1e38f, -1000.0f, 0.0f, 100.0f, 101.0f, 1e9f, 1e38f}) {
                for (const Bone bone : {Bone::Head, Bone::Hip, Bone::LeftFoot}) {
                    HitData hit = MakeHit({{bone, first}, {Bone::Spine2, second}, {bone, first}});
                    for (HitMessage& message : hit.BoneHits) message.ArmorPenetration = penetration;
                    const RoomPlayer victim = MakePlayer(2, Team::Ct, 60, first % 2 == 0);
                    PlayerPropertyKeys::SetHealth(victim, 50);
                    Shoot(shooter, victim, hit);
                    const int health = PlayerPropertyKeys::Health(victim);
                    const int armor = PlayerPropertyKeys::Armor(victim);
                    EXPECT_TRUE(health >= 0 && health <= 50 && armor >= 0 && armor <= 100)
                        << first << " and " << second << " at " << penetration << " give " << health
                        << " health, " << armor << " armour";
                }
            }
        }
    }
}

TEST_F(HitRule, SomeHitsDoNotCount) {
    const RoomPlayer friendly = MakePlayer(2, Team::Tr), enemy = MakePlayer(3, Team::Ct);
    const HitData hit = MakeHit({{Bone::Hip, 500}});
    EXPECT_FALSE(Shoot(shooter, friendly, hit));
    EXPECT_FALSE(Shoot(shooter, shooter, hit));
    EXPECT_TRUE(Shoot(shooter, friendly, hit, true))
        << "a hit from before the player joined was judged by the current teams";
    EXPECT_EQ(witness->hits.size(), 1u);

    HitData explosion = hit;
    explosion.WeaponId = Inventory::WeaponId::Bomb;
    EXPECT_THROW(Shoot(shooter, enemy, explosion), ArgumentError)
        << "a player could hit another one with the bomb";

    PlayerPropertyKeys::SetUntouchable(enemy, true);
    PlayerPropertyKeys::SetUntouchableDuration(enemy, 10);
    EXPECT_TRUE(Shoot(shooter, enemy, hit));
    EXPECT_EQ(PlayerPropertyKeys::Health(enemy), 100) << "a protected player was hurt";
    EXPECT_EQ(applied, 2) << "the hit on a protected player was not shown";
    EXPECT_EQ(witness->hits.size(), 1u) << "the hit on a protected player was counted";

    PlayerPropertyKeys::SetUntouchable(enemy, false);
    EXPECT_FALSE(Shoot(friendly, enemy, hit)) << "the shot of a dead player counted";
    Shoot(shooter, enemy, hit);
    Shoot(shooter, enemy, hit);
    EXPECT_EQ(witness->hits.size(), 2u) << "the victim died twice";
}

TEST_F(HitRule, FriendlyFireCanOnlyBeSetOnce) {
    manager->SetFriendlyFire(true);
    EXPECT_TRUE(manager->CanHit(shooter, shooter));
    EXPECT_THROW(manager->SetFriendlyFire(false), InvalidOperationError);
    EXPECT_TRUE(manager->FriendlyFire());
}

TEST_F(HitRule, AllListenersAreNotifiedOfADeathEvenIfOthersThrow) {
    const auto second = SceneObject::CreateWith<Witness>("Second");
    manager->AddHitListener(second);
    witness->throws = true;
    const RoomPlayer victim = MakePlayer(2, Team::Ct);
    manager->Hit(shooter, victim, 7, false, MakeHit({{Bone::Head, 500}}),
                 [](const HitRecord&) { throw InvalidOperationError("a broken body"); });
    EXPECT_EQ(second->hits.size(), 1u);
    EXPECT_TRUE(second->hits[0].IsHeadshot);
    EXPECT_EQ(Journal::TakeErrors().size(), 2u);
    manager->Suicide(shooter);
    EXPECT_TRUE(PlayerPropertyKeys::IsDead(shooter));
    EXPECT_EQ(second->suicides, 1);
}
