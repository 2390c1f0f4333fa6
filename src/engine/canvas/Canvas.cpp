#include "engine/canvas/Canvas.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/canvas/CanvasSystem.h"
#include "engine/canvas/Graphic.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"

namespace Engine {

FIELDS(Canvas, _sortingOrder, _reference, _match)

void Canvas::WhenCreated() {
    RectangleOf(*this)._canvas = this;
    GetWorld().System<CanvasSystem>().Add(*this);
    FitScreen();
}

void Canvas::WhenDestroyed() {
    RectangleOf(*this)._canvas = nullptr;
    GetWorld().System<CanvasSystem>().Remove(*this);
}

void Canvas::SetReference(Vector2 reference, float match) {
    _reference = reference;
    _match = match;
    FitScreen();
}

bool Canvas::IsRoot() const {
    const Ref<Transform> parent = GetTransform()->Parent();
    return parent.IsEmpty() || !parent->AsRectangle();
}

Routine Canvas::PrepareRoutine() {
    using SteadyClock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds most(20);  // per frame, so that a loading screen keeps moving
    if (!GetWorld().IsDrawn()) co_return;
    const std::vector<Ref<Graphic>> graphics = GetObject()->FindAllInDescendants<Graphic>(true);
    auto start = SteadyClock::now();
    for (const Ref<Graphic>& graphic : graphics) {
        if (SteadyClock::now() - start > most) {
            co_yield Wait::Frame();
            start = SteadyClock::now();
        }
        GraphicsDevice* const device = GraphicsDevice::Current();
        if (!device) co_return;
        if (graphic) Guard("preparing " + graphic->Name(), [&] { graphic->Prepare(*device); });
    }
}

float Canvas::ScaleFactor() const {
    const Screen& screen = Device::Current().screen;
    // Interpolate the logarithms, so that halfway between half and double size is the original size.
    const float width = std::log2(float(screen.width) / _reference.x);
    // In a window on half of a desktop's screen, everything would overlap, so scale it down there.
    const float usedHeight = std::min(float(screen.height), float(screen.width) * 3 / 4);
    const float height = std::log2(usedHeight / _reference.y);
    return std::exp2(Lerp(width, height, _match));
}

void Canvas::FitScreen() {
    if (!IsRoot()) return;
    const Screen& screen = Device::Current().screen;
    const Vector2 pixels{float(screen.width), float(screen.height)};
    const float scale = ScaleFactor();
    RectTransform& rectangle = RectangleOf(*this);
    const Vector2 position = Vector2::Scale(pixels, rectangle.Pivot());
    const bool fits = rectangle.Size() == pixels / scale && rectangle.WorldScale().x == scale &&
                      rectangle.Position() == Vector3{position.x, position.y, 0};
    if (fits) return;
    rectangle.SetSizeOffset(pixels / scale);
    rectangle.SetLocalScale({scale, scale, scale});
    rectangle.SetPosition({position.x, position.y, 0});
}

}  // namespace Engine
