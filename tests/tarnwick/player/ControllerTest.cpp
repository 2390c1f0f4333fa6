#include "tarnwick/player/Controller.h"

#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/BipedMap.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;

namespace {

class PlayerParts : public GameTest {};

}  // namespace

TEST_F(PlayerParts, BonesAreFoundByTheirNames) {
    const auto root = SceneObject::Create("Model")->GetTransform();
    const auto hip = SceneObject::Create("Hip", root)->GetTransform();
    for (const BipedMap::Bone bone : EnumValues<BipedMap::Bone>()) {
        if (bone != BipedMap::Bone::Hip) SceneObject::Create(EnumName(bone), hip);
    }
    const auto map = root->GetObject()->AddComponent<BipedMap>();
    map->FindBones();
    for (int number = 0; number < 19; number++) {
        const auto bone = BipedMap::Bone(number);
        ASSERT_TRUE(map->GetBone(bone)) << number;
        EXPECT_EQ(map->GetBone(bone)->Name(), EnumName(bone));
    }
    for (const int number : {-1, 21, 1000}) EXPECT_FALSE(map->GetBone(BipedMap::Bone(number))) << number;
}

TEST_F(PlayerParts, EachBoneIsInAtMostOneHitZone) {
    using Bone = BipedMap::Bone;
    for (const Bone bone : EnumValues<Bone>()) {
        const int places = BipedMap::IsHead(bone) + BipedMap::IsChestOrArm(bone) +
                           BipedMap::IsLowerTorso(bone) + BipedMap::IsLeg(bone);
        EXPECT_EQ(places, bone == Bone::LeftThumb0 || bone == Bone::RightThumb0 ? 0 : 1) << EnumName(bone);
    }
    EXPECT_TRUE(BipedMap::IsChestOrArm(Bone::LeftShoulder));
    EXPECT_TRUE(BipedMap::IsLowerTorso(Bone::Spine1));
}

TEST_F(PlayerParts, ComponentsCannotBeQueriedBetweenTwoLives) {
    const auto part = SceneObject::CreateWith<Controller>("Player");
    const auto expectNothing = [&] {
        EXPECT_THROW(part->ViewMode(), InvalidOperationError);
        EXPECT_THROW(part->Team(), InvalidOperationError);
        EXPECT_THROW(part->BipedMap(), InvalidOperationError);
        EXPECT_THROW(part->PlayerId(), InvalidOperationError);
        EXPECT_FALSE(part->HasTeam());
    };
    expectNothing();
    EXPECT_THROW(part->SetViewMode(ViewMode::None), ArgumentError);

    part->OnBipedMapChanged(part->GetObject()->AddComponent<BipedMap>());
    part->SetViewMode(ViewMode::FPS);
    part->SetTeam(Game::Team::Tr);
    EXPECT_TRUE(part->IsFps());
    EXPECT_EQ(part->Team(), Game::Team::Tr);
    EXPECT_TRUE(part->BipedMap());

    part->OnReturnToPool();
    expectNothing();
}
