#include "engine/canvas/SafeArea.h"

#include "engine/system/Device.h"

namespace Engine {

FIELDS(SafeArea)

void SafeArea::Fit() {
    const Rect& safe = Device::Current().screen.safeArea;
    RectTransform& rectangle = RectangleOf(*this);
    if (rectangle.AnchorMin() == safe.Min() && rectangle.AnchorMax() == safe.Max()) return;
    rectangle.SetAnchors(safe.Min(), safe.Max());
    rectangle.SetOffsets({}, {});
}

}  // namespace Engine
