#include "tarnwick/player/hit/HitLimits.h"

#include "engine/math/Numbers.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/hit/DamageModel.h"
#include "tarnwick/weapons/KnifeParameters.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/gun/GunParameters.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using namespace Vornhelm::Tarnwick::Player::Hit;
using Bone = BipedMap::Bone;
using Inventory::WeaponId;
using Inventory::WeaponResources;

namespace {

class HitLimit : public GameTest {
  protected:
    static constexpr int32_t shooter = 1, victim = 2;

    static HitData MakeHit(WeaponId id, int damage, Bone bone = Bone::Head) {
        HitData data;
        data.WeaponId = id;
        data.BoneHits.resize(1);
        data.BoneHits[0].Bone = bone;
        data.BoneHits[0].Damage = damage;
        return data;
    }
    bool Allow(double time, HitData hit, int32_t at = victim) {
        return limits.Allow(shooter, at, time, hit, *WeaponResources::LoadParameters(hit.WeaponId));
    }
    /// Returns the hit with a new direction: each shot has its own.
    HitData Turn(HitData hit) {
        hit.Direction = {float(++turns), 0, 1};
        return hit;
    }

    HitLimits limits;
    int turns = 0;
};

}  // namespace

// Every weapon fires as fast as it can for five seconds, and for half of the time its hits arrive up to a
// second late.
TEST_F(HitLimit, PossibleHitsAreAllowed) {
    for (const auto& weapon : WeaponResources::LoadAllParameters()) {
        SCOPED_TRACE(weapon->Name());
        const auto gun = weapon.As<Inventory::Gun::GunParameters>();
        const auto knife = weapon.As<Inventory::KnifeParameters>();
        const double interval = gun ? 60.0 / gun->FireRate() : knife->HitInterval();
        const Inventory::Damage& damage = gun ? gun->Damage() : knife->Damage();
        const bool isShotgun = weapon->Id() == WeaponId::SM1014;
        HitData hit = MakeHit(weapon->Id(), damage.HeadDamage());
        hit.BoneHits[0].ArmorPenetration = gun ? gun->ArmorPenetration() : knife->ArmorPenetration();
        limits = {};
        for (double time = 0; time < 5; time += interval) {
            const double delay = std::fmod(time, 2) < 1 ? 1 - std::fmod(time, 1) : 0;
            if (gun) hit = Turn(hit);
            for (int pellet = 0; pellet < (isShotgun ? 9 : 1); pellet++) {
                EXPECT_TRUE(Allow(100 + time + delay, hit)) << time;
            }
            if (gun) EXPECT_TRUE(Allow(100 + time + delay, hit, 3)) << "players behind the victim are safe";
        }
    }
}

TEST_F(HitLimit, PossibleDamageIsAllowedAtEveryDistance) {
    for (const auto& weapon : WeaponResources::LoadAllParameters()) {
        SCOPED_TRACE(weapon->Name());
        const auto gun = weapon.As<Inventory::Gun::GunParameters>();
        const Inventory::Damage& damage =
            gun ? gun->Damage() : weapon.As<Inventory::KnifeParameters>()->Damage();
        double time = 100;
        for (float distance = 0; distance < 200; distance += 0.5f) {  // metres
            for (const Bone bone : {Bone::Head, Bone::Spine2, Bone::Hip, Bone::LeftFoot}) {
                const float part = damage.DistanceDamageMult().Evaluate(distance / 100);
                const int loss = ToInt32(part * float(DamageModel::DamageAt(damage, bone)));
                EXPECT_TRUE(Allow(time += 10, MakeHit(weapon->Id(), loss, bone))) << distance;
            }
        }
    }
}

// The player shoots, strikes with the knife at once, and takes the rifle again.
TEST_F(HitLimit, PlayersCanAlternateBetweenWeapons) {
    const HitData rifle = MakeHit(WeaponId::AWM, 430), knife = MakeHit(WeaponId::Knife, 50);
    for (double time = 100; time < 130; time += 60.0 / 42) {
        EXPECT_TRUE(Allow(time, Turn(rifle))) << time;
        EXPECT_TRUE(Allow(time + 0.01, Turn(knife))) << time;
    }
}

TEST_F(HitLimit, ImpossibleHitsAreRefused) {
    HitData piercing = MakeHit(WeaponId::M4, 100), twice = MakeHit(WeaponId::M4, 100);
    piercing.BoneHits[0].ArmorPenetration = 100;
    twice.BoneHits.push_back(twice.BoneHits[0]);
    const std::pair<const char*, HitData> cases[] = {
        {"a kit", MakeHit(WeaponId::DefuseKit, 1)},
        {"more damage than a head takes", MakeHit(WeaponId::M4, 126)},
        {"a head's damage at the foot", MakeHit(WeaponId::M4, 125, Bone::LeftFoot)},
        {"a stab in the back of the head", MakeHit(WeaponId::Knife, 150)},
        {"more armour pierced", piercing},
        {"two bones at once", twice},
    };
    for (const auto& [what, hit] : cases) EXPECT_FALSE(Allow(100, hit)) << what;
    EXPECT_TRUE(Allow(100, MakeHit(WeaponId::Knife, 150, Bone::Spine2))) << "a stab in the back was refused";
}

TEST_F(HitLimit, HitsAboveTheFireRateAreRefused) {
    const HitData rifle = MakeHit(WeaponId::AWM, 430);
    int shots = 0;
    for (double time = 100; time < 110; time += 0.05) shots += Allow(time, Turn(rifle));
    EXPECT_LE(shots, 9) << "seven shots are possible, but more were allowed than late ones can explain";
    EXPECT_TRUE(Allow(3, rifle)) << "hits are refused after a restart of the room's clock";
}
