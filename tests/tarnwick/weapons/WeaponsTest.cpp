#include <gtest/gtest.h>

#include "engine/audio/SoundEvent.h"
#include "engine/drawing/Model.h"
#include "engine/scene/World.h"
#include "tarnwick/weapons/KnifeParameters.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/gun/GunParameters.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"
#include "tarnwick/weapons/model/WeaponManager.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Inventory;

TEST(Weapons, AWeaponsNumberDeterminesItsSlotAndCategory) {
    const struct {
        int id, slot;
        GunCategory category;
        bool isKnife;
    } cases[] = {{19, 2, GunCategory::Pistol, false},  {20, 1, GunCategory::Smg, false},
                 {39, 1, GunCategory::Smg, false},     {40, 1, GunCategory::Rifels, false},
                 {69, 1, GunCategory::Shotgun, false}, {70, 3, GunCategory::None, true},
                 {79, 3, GunCategory::None, true},     {80, 3, GunCategory::None, false},
                 {100, 4, GunCategory::None, false},   {255, 4, GunCategory::None, false}};
    for (const auto& one : cases) {
        const auto id = WeaponId(one.id);
        EXPECT_EQ(WeaponIdExtension::GetSlot(id), one.slot) << one.id;
        EXPECT_EQ(WeaponIdExtension::GetGunCategory(id), one.category) << one.id;
        EXPECT_EQ(WeaponIdExtension::IsKnife(id), one.isKnife) << one.id;
    }
}

// A weapon with a missing value might never fire, or hurt nobody.
TEST(Weapons, AllWeaponsHaveTheValuesAndAssetsTheyNeed) {
    const World world;
    EXPECT_NO_THROW(Assets::LoadAll<WeaponParameters>("Weapons"))
        << "a weapon's name is misspelt, or missing in WeaponId.h";
    for (const auto& weapon : WeaponResources::LoadAllParameters()) {
        SCOPED_TRACE(weapon->Name());
        EXPECT_EQ(EnumName(weapon->Id()), weapon->Name());
        EXPECT_GT(weapon->MovementRate(), 0);
        EXPECT_TRUE(weapon->Sprites().Preview());
        EXPECT_NO_THROW(WeaponResources::LoadModel(weapon->Id()));
        const auto animation = WeaponResources::LoadAnimationParameters(weapon->Id());
        ASSERT_FALSE(animation->animationClipList.empty());
        EXPECT_EQ(animation->animationClipList[0].sourceStateNames[0], "Idle_" + weapon->Name());
        EXPECT_TRUE(WeaponResources::LoadMaterial(weapon->Id(), 3)->MainMaterial()->MainTexture());
        if (const auto gun = weapon.As<Gun::GunParameters>()) {
            EXPECT_GT(gun->FireRate(), 0);
            EXPECT_GT(gun->Ammunition().GetMagazineCapacity(), 0);
            EXPECT_GT(gun->Damage().DistanceDamageMult().Evaluate(0.1f), 0.4f);
            EXPECT_GT(gun->RecoilParameters()._pitchScale, 0);
            EXPECT_GT(gun->RecoilParameters()._riseCurve.Evaluate(1), 0.9f);
            const float interval = 60.0f / float(gun->FireRate());
            EXPECT_LT(gun->RecoilParameters()._riseTime, interval);
            const auto sounds =
                WeaponResources::LoadSoundParameters(weapon->Id()).As<Gun::GunSoundParameters>();
            for (const std::string& event : {sounds->FpsShotEvent(), sounds->TpsShotEvent()}) {
                const auto shots = Assets::Load<SoundEvent>("Sounds/" + event);
                ASSERT_TRUE(shots) << "assets/Sounds/ has no event " << event;
                EXPECT_TRUE(shots->HasParameter("interval")) << event << ": a burst sounds like one shot";
            }
        } else {
            EXPECT_GT(weapon.As<KnifeParameters>()->HitParameters()._pattern.size(), 20u);
        }
    }
    // Without armour, a shot from an AWM to the chest kills, but one from a pistol does not.
    EXPECT_GE(WeaponResources::LoadParameters(WeaponId::AWM)
                  .As<Gun::GunParameters>()
                  ->Damage()
                  .ChestAndArmsDamage(),
              100);
    EXPECT_LT(WeaponResources::LoadParameters(WeaponId::Deagle)
                  .As<Gun::GunParameters>()
                  ->Damage()
                  .ChestAndArmsDamage(),
              100);
}

TEST(Weapons, ClipsDoNotBendWristsTooFar) {
    const Vector3 fingers = Vector3::Right;  // along the arm, in either direction
    for (const Model::Clip& clip : Assets::Load<Model>("Player/WeaponClips")->Clips()) {
        for (const Model::Track& track : clip.tracks) {
            if (!track.node.ends_with("Hand") || track.property != Model::Track::Property::Rotation) continue;
            for (const Vector4& v : track.values) {
                const float bend = Vector3::Angle(fingers, Quaternion(v.x, v.y, v.z, v.w) * fingers);
                ASSERT_LT(bend, 115) << clip.name << ", " << track.node;
            }
        }
    }
}

TEST(Weapons, ThePoolHandsOutEachWeaponOnceAndCreatesMoreWhenEmpty) {
    const World world;
    const auto manager = WeaponManager::Instance();
    EXPECT_THROW(manager->Get(WeaponId::Knife, {}), InvalidOperationError);
    manager->Create(WeaponResources::LoadParametersOfIds({WeaponId::Knife}), 1);
    const auto first = manager->GetKnife(), second = manager->GetKnife(), third = manager->GetKnife();
    EXPECT_NE(first, second);
    EXPECT_NE(second, third) << "the pool handed out a knife twice";
    EXPECT_FALSE(first->IsVisible());
    EXPECT_EQ(first->LodGroup()->Renderers().size(), 1u);
    manager->Return(first);
    EXPECT_EQ(manager->GetKnife(), first);
    EXPECT_THROW(manager->Get(WeaponId::M4, {}), KeyNotFoundError);
    EXPECT_THROW(manager->RandomGunId({GunCategory::Pistol}), InvalidOperationError);
}
