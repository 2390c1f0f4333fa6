#include "Measure.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ScrollArea.h"
#include "engine/scene/World.h"

namespace {

using namespace Engine;

const Measure longList("scroll by one of 10,000 rows, without drawing", [] {
    World world;
    Scene::Load("WidgetTest");
    world.RunFrame(0.016f);
    world.RunFrame(0.016f);
    SceneObject::Find("ShowLists")->GetComponent<Button>()->Clicked().Raise();
    world.RunFrame(0.016f);

    const Ref<RectTransform> content = SceneObject::Find("LongList")->GetComponent<ScrollArea>()->Content();
    int row = 0;
    const auto frame = [&] {
        row = (row + 1) % 9'000;
        content->SetAnchoredPosition({0, float(row) * 140});
        world.RunFrame(0.016f);
    };
    return Result{.value = Milliseconds(frame), .unit = "ms", .limit = 0.1};
});

}  // namespace
