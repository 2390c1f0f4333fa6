#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/occlusion/StaticOcclusionArea.h"
#include "tarnwick/occlusion/StaticOcclusionPortal.h"
#include "tarnwick/player/PlayerNames.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Occlusion::Static;

namespace {

/// Two rooms side by side, a door between them, and a wall that belongs to neither.
class StaticOcclusionTest : public GameTest {
  protected:
    StaticOcclusionTest() {
        left = AddArea("L", {-5, 0, 0});
        right = AddArea("R", {5, 0, 0});
        const auto door = SceneObject::CreateWith<StaticOcclusionPortal>("Door");
        SetField(door, "_areas", std::vector{left, right});
        SetField(door, "_meshRenderers", std::vector{AddRenderer("D", nullptr), Ref<MeshRenderer>()});
        AddBox<StaticOcclusionPortalBox>(door->GetTransform(), {0, 0, 0}, {2, 4, 10});
        AddRenderer("W", nullptr);
    }

    Ref<MeshRenderer> AddRenderer(const char* name, const Ref<Transform>& parent) {
        renderers.push_back(SceneObject::CreateWith<MeshRenderer>(name, parent));
        return renderers.back();
    }
    template <class Box>
    static void AddBox(const Ref<Transform>& parent, const Vector3& place, const Vector3& size) {
        const auto box = SceneObject::CreateWith<Box>("Box", parent)->GetTransform();
        box->SetPosition(place);
        box->SetLocalScale(size);
    }
    Ref<StaticOcclusionArea> AddArea(const char* name, const Vector3& place) {
        const auto area = SceneObject::CreateWith<StaticOcclusionArea>(name);
        AddRenderer(name, area->GetTransform());
        AddBox<StaticOcclusionAreaBox>(area->GetTransform(), place, {10, 4, 10});
        return area;
    }
    std::string ShownFrom(const Vector3& place) {
        eye->SetPosition(place);
        Frame();
        std::string shown;
        for (const auto& renderer : renderers) {
            if (renderer->IsEnabled()) shown += renderer->Name();
        }
        return shown;
    }

    std::vector<Ref<MeshRenderer>> renderers;
    Ref<StaticOcclusionArea> left, right;
    Ref<Transform> eye;
};

}  // namespace

TEST_F(StaticOcclusionTest, RoomsAndDoorsAreHiddenUnlessTheCameraIsInThem) {
    eye = Copy(Assets::Load<SceneObject>(Player::PlayerPaths::MainCamera))->GetTransform();
    EXPECT_EQ(ShownFrom({0, 50, 0}), "LRDW") << "something was hidden before the camera had been in a room";
    EXPECT_EQ(ShownFrom({-5, 0, 0}), "LW");
    EXPECT_EQ(ShownFrom({-1, 0, 0}), "LDW") << "the door is not shown from its edge";
    EXPECT_EQ(ShownFrom({0.5f, 0, 0}), "RDW");
    EXPECT_EQ(ShownFrom({5, 0, 0}), "RW");
    EXPECT_EQ(ShownFrom({0, 50, 0}), "W");
    EXPECT_EQ(ShownFrom({-5, 0, 0}), "LW");
}
