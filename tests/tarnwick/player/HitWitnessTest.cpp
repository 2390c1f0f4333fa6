#include "tarnwick/player/hit/HitWitness.h"

#include <limits>

#include "engine/physics/BoxCollider.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/core/GameLayers.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player::Hit;
using Bone = Player::BipedMap::Bone;
using Inventory::WeaponId;

namespace {

class HitWitnessTest : public GameTest {
  protected:
    using Places = HitWitness::Places;

    /// Of concrete, across the way along x.
    static Ref<SceneObject> PutWall(float from, float to) {
        const auto wall = SceneObject::CreateWith<BoxCollider>("Wall");
        wall->GetTransform()->SetPosition({(from + to) / 2, 1.5f, 0});
        wall->SetSize({to - from, 3, 4});
        wall->GetObject()->SetLayer(GameLayers::ShotSurface);
        wall->GetObject()->SetTag(SurfaceTypes::TagOf(SurfaceType::Concrete));
        return wall->GetObject();
    }
    static HitData MakeHit(WeaponId weapon, int damage, const Vector3& point, const Vector3& direction) {
        HitData hit;
        hit.WeaponId = weapon;
        hit.Direction = direction;
        hit.BoneHits.resize(1);
        hit.BoneHits[0].Bone = Bone::Spine2;
        hit.BoneHits[0].Damage = damage;
        hit.BoneHits[0].Point = point;
        return hit;
    }
};

}  // namespace

// The shooter was seen in the middle of the world, and his victim ahead of him along x.
TEST_F(HitWitnessTest, BelievesWhatGetsThroughTheLevel) {
    const Vector3 ahead{1, 0, 0};
    const struct {
        const char* what;
        WeaponId weapon;
        int damage;              // to the chest
        float distance;          // of the victim
        Vector3 direction;       // of the shot
        float from = 0, to = 0;  // of a wall
        bool isPossible = true;
    } cases[] = {
        {"nothing between them", WeaponId::AWM, 112, 50, ahead},
        {"a thin wall", WeaponId::AWM, 60, 50, ahead, 30, 30.05f},
        {"a thick wall", WeaponId::AWM, 112, 50, ahead, 30, 31, false},
        {"a wall that he may have passed", WeaponId::AWM, 112, 50, ahead, 7, 8},
        {"from where he is not", WeaponId::AWM, 112, 50, {0, 0, 1}, 0, 0, false},
        {"from above", WeaponId::AWM, 112, 50, {0, -1, 0}, 0, 0, false},
        {"no direction", WeaponId::AWM, 112, 50, {}, 0, 0, false},
        {"a knife", WeaponId::Knife, 40, 8, ahead},
        {"a long knife", WeaponId::Knife, 40, 20, ahead, 0, 0, false},
        {"a shotgun", WeaponId::SM1014, 17, 12, ahead},
        {"a shotgun from afar", WeaponId::SM1014, 1, 50, ahead},
        {"a shotgun that hurts from afar", WeaponId::SM1014, 17, 50, ahead, 0, 0, false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        const Ref<SceneObject> wall = one.to > 0 ? PutWall(one.from, one.to) : Ref<SceneObject>();
        const HitData hit = MakeHit(one.weapon, one.damage, {one.distance, 1, 0}, one.direction);
        const Places shooter{{Vector3::Zero, 0}};
        const Places victim{{{one.distance, 0, 0}, 0}}, elsewhere{{{one.distance, 0, 30}, 0}};
        EXPECT_EQ(HitWitness::IsPossible(hit, shooter, victim), one.isPossible);
        EXPECT_FALSE(HitWitness::IsPossible(hit, shooter, elsewhere));
        if (wall) wall->SetActive(false);
    }
}

TEST_F(HitWitnessTest, BelievesWhoSeesOthersLateAndIsSeenLate) {
    PutWall(30, 31);
    const Vector3 before{0, 0, 0}, behind{35, 0, 0}, inView{50, 0, 0}, aroundTheCorner{50, 0, 25};
    const struct {
        const char* what;
        Places shooter, victim;
        bool isPossible = true;
    } cases[] = {
        {"through the wall", {{before, 0}}, {{inView, 0}}, false},
        {"the shooter has just come around it", {{before, 0}, {behind, 0}}, {{inView, 0}}},
        {"nothing was heard of him for four seconds", {{before, 24}}, {{inView, 0}}},
        {"the victim was never there", {{behind, 0}}, {{aroundTheCorner, 0}}, false},
        {"he has just turned a corner", {{behind, 0}}, {{inView, 0}, {aroundTheCorner, 0}}},
        {"nothing was heard of him", {{behind, 0}}, {{aroundTheCorner, 18}}},
        {"nothing is known", {}, {}},
    };
    const HitData hit = MakeHit(WeaponId::M4, 20, {50, 1, 0}, {1, 0, 0});
    for (const auto& [what, shooter, victim, isPossible] : cases) {
        EXPECT_EQ(HitWitness::IsPossible(hit, shooter, victim), isPossible) << what;
    }
    const float nowhere = std::numeric_limits<float>::quiet_NaN();
    const HitData nonsense = MakeHit(WeaponId::M4, 20, {nowhere, 1, 0}, {1, 0, 0});
    EXPECT_FALSE(HitWitness::IsPossible(nonsense, {{behind, 0}}, {{inView, 0}}));
}
