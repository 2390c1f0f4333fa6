#include "engine/canvas/CanvasSystem.h"

#include <algorithm>
#include <iterator>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/ClipArea.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/drawing/DrawingSystem.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/Painter.h"
#include "engine/runtime/Sort.h"
#include "engine/scene/World.h"

namespace Engine {

/// Walks through a canvas from back to front and collects the enabled graphics.
class CanvasWalk {
  public:
    explicit CanvasWalk(std::vector<ShownGraphic>& shown) : _shown(shown) {}

    struct State {
        float alpha = 1;
        std::optional<Rect> clip;
        bool takesPointer = true;
    };

    void Visit(const RectTransform& place, State state) {
        if (place._canvas && !place._canvas->IsEnabled()) return;
        if (const CanvasGroup* const group = place._group; group && group->IsEnabled()) {
            if (group->IgnoresParentGroups()) {
                state.alpha = 1;
                state.takesPointer = true;
            }
            state.alpha *= group->Alpha();
            state.takesPointer = state.takesPointer && group->BlocksPointer();
        }
        if (place._clip && place._clip->IsEnabled()) {
            const Rect own = place.ScreenRect();
            state.clip = state.clip ? Overlap(*state.clip, own) : own;
        }
        if (Graphic* const graphic = place._graphic; graphic && graphic->IsEnabled()) {
            _shown.push_back(
                {graphic, state.alpha, state.clip, state.takesPointer && graphic->TakesPointer()});
        }
        for (Transform* child : place.ChildList()) {
            const RectTransform* const rectangle = child->AsRectangle();
            if (rectangle && rectangle->GetObject()->IsActive()) Visit(*rectangle, state);
        }
    }

  private:
    static Rect Overlap(const Rect& a, const Rect& b) {
        const Vector2 min{std::max(a.x, b.x), std::max(a.y, b.y)};
        const Vector2 max{std::min(a.x + a.width, b.x + b.width), std::min(a.y + a.height, b.y + b.height)};
        return Rect::FromCorners(min, {std::max(min.x, max.x), std::max(min.y, max.y)});
    }

    std::vector<ShownGraphic>& _shown;
};

CanvasSystem::CanvasSystem(World& world) : _pointers(*this) {
    world.AddWork(World::Stage::Messages, [this] {
        for (Canvas* canvas : _canvases) canvas->FitScreen();
        _pointers.Update();
    });
    world.AddWork(World::Stage::Layout, [this] {
        _pointers.ReleaseInactive();
        Layout();
    });
    world.System<DrawingSystem>();  // created now, so that the scene is drawn first
    world.AddWork(World::Stage::Draw, [this] { Draw(); });
}
CanvasSystem::~CanvasSystem() = default;

void CanvasSystem::Add(Canvas& canvas) {
    _canvases.push_back(&canvas);
}
void CanvasSystem::Remove(Canvas& canvas) {
    std::erase(_canvases, &canvas);
}

std::vector<Canvas*> CanvasSystem::SortedCanvases() const {
    std::vector<Canvas*> canvases;
    std::copy_if(_canvases.begin(), _canvases.end(), std::back_inserter(canvases),
                 [](const Canvas* canvas) { return canvas->IsRoot() && canvas->IsActiveAndEnabled(); });
    SortBy(canvases, [](const Canvas* canvas) { return canvas->SortingOrder(); });
    return canvases;
}

std::vector<ShownGraphic> CanvasSystem::ShownGraphics() const {
    std::vector<ShownGraphic> shown;
    for (const Canvas* canvas : SortedCanvases()) CanvasWalk(shown).Visit(RectangleOf(*canvas), {});
    return shown;
}

Ref<SceneObject> CanvasSystem::ObjectAt(Vector2 screenPoint) const {
    const std::vector<ShownGraphic> shown = ShownGraphics();
    for (size_t i = shown.size(); i-- > 0;) {
        const ShownGraphic& at = shown[i];
        if (!at.takesPointer || (at.clip && !at.clip->Contains(screenPoint))) continue;
        if (RectangleOf(*at.graphic).Contains(screenPoint)) return at.graphic->GetObject();
    }
    return nullptr;
}

void CanvasSystem::Layout() {
    for (const Canvas* canvas : _canvases) {
        if (canvas->IsRoot() && canvas->GetObject()->IsActive()) LayoutGroup::Rebuild(RectangleOf(*canvas));
    }
}

void CanvasSystem::Draw() {
    GraphicsDevice* const device = GraphicsDevice::Current();
    if (!device) return;
    if (!_painter || _deviceNumber != device->Number()) {
        _painter = std::make_unique<Painter>(*device);
        _deviceNumber = device->Number();
    }
    _painter->Begin(device->Screen(), !World::Current().System<DrawingSystem>().HasCameras());
    Paint(*_painter);
    _painter->End();
}

void CanvasSystem::Paint(Painter& painter) const {
    for (const ShownGraphic& at : ShownGraphics()) {
        if (at.alpha > 0) at.graphic->Draw(painter, at.alpha, at.clip);
    }
}

}  // namespace Engine
