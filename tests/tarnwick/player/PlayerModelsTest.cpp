#include "engine/animation/Animator.h"
#include "engine/physics/CharacterCapsule.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerAssets.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/PlayerTrash.h"
#include "tarnwick/room/RoomService.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;

namespace {

class PlayerModels : public GameTest {
  protected:
    /// Creates a model with one level of detail.
    static Ref<BipedMap> MakeModel(const Ref<Transform>& parent) {
        const auto object = SceneObject::Create("Model", parent);
        object->SetActive(false);
        const auto level = SceneObject::Create("Level", object->GetTransform());
        const auto lods = object->AddComponent<SkinnedMeshLodGroup>();
        SetField(lods, "_skinnedMeshLods", std::vector{level->GetTransform()});
        SetField(lods, "_skinnedMeshRenderers", std::vector{level->AddComponent<SkinnedMeshRenderer>()});
        SetField(lods, "_layers", std::vector<LodLayer>{{{{1}}}});
        object->AddComponent<Animator>();
        object->SetActive(true);
        return object->AddComponent<BipedMap>();
    }
};

}  // namespace

TEST_F(PlayerModels, ModelsAreNamedAfterTeamAndSkin) {
    EXPECT_EQ(PlayerAssets::MakeModelId(Game::Team::Tr, "r1"), "Tr_r1");
    const auto model = PlayerAssets::ParseModelId("Ct_g2");
    EXPECT_EQ(model.team, Game::Team::Ct);
    EXPECT_EQ(model.skin, "g2");
    for (const char* id : {"Tr", "Tr_r_1", ""}) {
        EXPECT_THROW(PlayerAssets::ParseModelId(id), InvalidOperationError) << id;
    }
    for (const char* id : {"Xx_r1", "2_r1"})
        EXPECT_THROW(PlayerAssets::ParseModelId(id), ArgumentError) << id;
}

TEST_F(PlayerModels, ParkedModelsAreHiddenUntilTheyAreRestored) {
    const auto player = SceneObject::Create("Player")->GetTransform();
    player->SetPosition({5, 0, 0});
    const auto model = MakeModel(player);
    const auto trash = PlayerTrash::Instance();
    EXPECT_THROW(trash->Park(model), KeyNotFoundError);
    trash->Register(model);

    trash->Park(model);
    EXPECT_NE(model->GetTransform()->Parent(), player);
    EXPECT_FALSE(model->GetComponent<Animator>()->IsEnabled());
    EXPECT_FALSE(model->GetComponent<SkinnedMeshLodGroup>()->CurrentRenderer()->IsEnabled());

    trash->Restore(model);
    EXPECT_EQ(model->GetTransform()->Position(), Vector3(5, 0, 0));
    EXPECT_TRUE(model->GetComponent<Animator>()->IsEnabled());
    EXPECT_TRUE(model->GetComponent<SkinnedMeshLodGroup>()->CurrentRenderer()->IsEnabled());
}

TEST_F(PlayerModels, TestPointsFaceTheCamera) {
    using Vornhelm::Tarnwick::Player::Occlusion::PlayerOcclusionController;
    const auto object = SceneObject::Create("Player");
    object->GetTransform()->SetPosition({10, 0, 0});
    object->AddComponent<CharacterCapsule>();
    object->AddComponent<NetworkView>();
    object->AddComponent<PlayerController>();
    const auto occludee = object->AddComponent<PlayerOcclusionController>();
    SetField(occludee, "_hitPoints",
             std::vector<Vector2>{{0, 1.8f}, {-0.3f, 1}, {0.3f, 1}, {0, 1}, {0, 1}, {0, 0}, {0, 1}});
    occludee->ResetState();

    const auto expect = [&](const Vector3& camera, std::vector<Vector3> points) {
        const auto found = occludee->GetTestPoints(camera);
        ASSERT_EQ(found.size(), 7u);
        for (size_t i = 0; i < points.size(); i++) {
            EXPECT_LT(Vector3::Distance(found[i], points[i]), 0.001f) << i << ": " << found[i];
        }
    };
    expect({10, 5, 9}, {{10, 1.8f, -0.4f},
                        {10.3f, 1, -0.2f},
                        {9.7f, 1, -0.2f},
                        {10, 1, 0.2f},
                        {10, 1, 0.2f},
                        {10, 0, 0.4f},
                        {10, 1, 0}});
    expect({10, -5, 9}, {{10, 1.8f, 0.4f}});
    expect({10, 9, 0}, {{10, 1.8f, 0}, {10, 1, 0}});

    // A teammate is hidden while the camera is inside them.
    const Vector3 inside(10.1f, 1.7f, 0);
    EXPECT_TRUE(occludee->GetTestPoints(inside).empty());
    RoomService::Client().LocalPlayer()->Properties()->Put(Game::PlayerProps::TeamKey, Game::Team::Ct);
    EXPECT_FALSE(occludee->GetTestPoints(inside).empty())
        << "an enemy is invisible to a player who stands in the same place";
}
