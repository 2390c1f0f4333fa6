#include "tarnwick/effects/GroundShadow.h"

#include "engine/drawing/Billboards.h"
#include "engine/drawing/Mesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"

namespace Vornhelm::Tarnwick::Effects {
namespace {

using GroundShadowTest = GameTest;

TEST_F(GroundShadowTest, SoldiersNearTheGroundHaveAShadow) {
    const auto ground = SceneObject::CreateWith<BoxCollider>("Ground");
    ground->SetSize({10, 2, 10});
    ground->GetTransform()->SetPosition({0, 0, 0});
    const Ref<SceneObject> soldier = Copy(Assets::Load<SceneObject>("Player/Characters/Guard/g1"));
    Frame();
    const auto spots = [&](const Vector3& place) {
        soldier->GetTransform()->SetPosition(place);
        Billboards spots;
        soldier->GetComponent<GroundShadow>()->AddTo(spots);
        const auto mesh = MakeAsset<Mesh>();
        spots.WriteTo(*mesh);
        for (const Vector3& corner : mesh->Vertices()) EXPECT_NEAR(corner.y, 1, 0.05f) << ToText(place);
        return mesh->Vertices().size() / 4;
    };
    EXPECT_EQ(spots({2, 1, 3}), 3u) << "a foot or the body has no shadow";
    EXPECT_EQ(spots({2, 1.6f, 3}), 1u) << "feet in the air have shadows";
    EXPECT_EQ(spots({2, 5, 3}), 0u);
    EXPECT_EQ(spots({20, 1, 3}), 0u) << "there is a shadow beyond the edge of the ground";
    soldier->GetComponent<SkinnedMeshLodGroup>()->SetVisible(false);
    EXPECT_EQ(spots({2, 1, 3}), 0u) << "a hidden soldier has a shadow";
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Effects
