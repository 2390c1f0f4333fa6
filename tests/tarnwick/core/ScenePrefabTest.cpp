#include "engine/canvas/CanvasFixture.h"
#include "tarnwick/core/ScenePrefab.h"

namespace Vornhelm::Tarnwick {
namespace {

class Screen : public Component {
    REFLECTED(Screen, Component)
};
FIELDS(Screen)

class Runner : public Component {
    REFLECTED(Runner, Component)
};
FIELDS(Runner)

using ScenePrefabTest = CanvasTest;

TEST_F(ScenePrefabTest, ScreensOutliveTheirScenes) {
    int loads = 0;
    scenes["Profile"] = [&] {
        loads++;
        const auto root = SceneObject::Create("Root");
        SceneObject::CreateWith<Screen>("Off", root->GetTransform())->GetObject()->SetActive(false);
        SceneObject::CreateWith<Screen>("Profile", root->GetTransform());
    };
    const auto runner = SceneObject::CreateWith<Runner>("Runner");
    const auto prefabs = ScenePrefab::Instance();
    EXPECT_EQ(prefabs->GetTransform()->Parent(), root);
    const RoutineHandle loading = runner->StartRoutine(prefabs->LoadRoutine<Screen>("Profile"));
    Frame(4);
    EXPECT_FALSE(loading.IsRunning());
    EXPECT_EQ(loads, 1);
    EXPECT_FALSE(Scene::IsLoaded("Profile"));

    const Ref<Screen> screen = prefabs->TakeComponent<Screen>(root, true);
    EXPECT_EQ(screen->Name(), "Profile");
    EXPECT_TRUE(screen->IsActiveAndEnabled());
    EXPECT_EQ(screen->GetTransform()->Parent(), root);
    EXPECT_THROW(prefabs->TakeComponent<Screen>(root, true), InvalidOperationError);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
