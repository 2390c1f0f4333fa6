#include "Measure.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/Painter.h"
#include "engine/runtime/Text.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"

namespace {

using namespace Engine;

/// 500 panels in a grid, each with a text of two words.
const Measure changingCanvas("canvas with 1,000 widgets, 50 of them changing", [] {
    Device::Current().screen.SetResolution(1280, 720);
    GraphicsDevice device(1280, 720);
    World world;
    const auto canvas =
        SceneObject::Create("Canvas", nullptr, RectTransform::StaticType())->AddComponent<Canvas>();
    const auto grid = SceneObject::CreateWith<GridLayoutGroup>("Grid", canvas->GetTransform());
    RectangleOf(*grid).SetDock(Dock::Fill);
    grid->SetCellSize({76, 50});
    std::vector<Ref<Panel>> panels;
    std::vector<Ref<Label>> labels;
    for (int i = 0; i < 500; i++) {
        panels.push_back(SceneObject::CreateWith<Panel>("Panel", grid->GetTransform()));
        labels.push_back(SceneObject::CreateWith<Label>("Label", panels.back()->GetTransform()));
        RectangleOf(*labels.back()).SetDock(Dock::Fill);
        labels.back()->SetFontSize(16);
        labels.back()->SetText("Ammo " + ToText(i));
    }
    world.RunFrame(0.016f);

    // Everything that the canvas does for a frame, without the driver's work, which depends on the graphics
    // card.
    const CanvasSystem& canvases = world.System<CanvasSystem>();
    Painter painter(device);
    int round = 0;
    const auto frame = [&] {
        round++;
        for (size_t i = 0; i < 25; i++) {
            const size_t place = (size_t(round) * 25 + i) % labels.size();
            labels[place]->SetText("Ammo " + ToText(int(place) + round % 100));
            panels[place]->SetColor({float(round % 7) / 7, 0.3f, 0.4f});
        }
        LayoutGroup::Rebuild(RectangleOf(*canvas));
        painter.Begin(device.Screen());
        canvases.Paint(painter);
    };
    return Result{.value = Milliseconds(frame), .unit = "ms", .limit = 1};
});

}  // namespace
