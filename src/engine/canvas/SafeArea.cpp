#include "engine/canvas/SafeArea.h"

#include "engine/system/Device.h"

namespace Engine {

FIELDS(SafeArea)

void SafeArea::WhenCreated() {
    RectTransform& rectangle = RectangleOf(*this);
    const bool isDocked =
        rectangle.AnchorMin() != rectangle.AnchorMax() || rectangle.AnchorMin() != Vector2(0.5f, 0.5f);
    _anchorMin = isDocked ? rectangle.AnchorMin() : Vector2(0, 0);
    _anchorMax = isDocked ? rectangle.AnchorMax() : Vector2(1, 1);
    if (!isDocked) rectangle.SetOffsets({}, {});
    Fit();
}

void SafeArea::Fit() {
    const Rect& safe = Device::Current().screen.safeArea;
    const auto place = [&safe](Vector2 anchor) { return safe.Min() + Vector2::Scale(anchor, safe.Size()); };
    RectTransform& rectangle = RectangleOf(*this);
    const Vector2 min = place(_anchorMin), max = place(_anchorMax);
    if (rectangle.AnchorMin() != min || rectangle.AnchorMax() != max) rectangle.SetAnchors(min, max);
}

}  // namespace Engine
