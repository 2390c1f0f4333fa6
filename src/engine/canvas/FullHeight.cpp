#include "engine/canvas/FullHeight.h"

#include <algorithm>

namespace Engine {

FIELDS(FullHeight)

void FullHeight::Grow() {
    RectTransform& own = RectangleOf(*this);
    const float scale = std::max(1.0f, own.Parent()->AsRectangle()->Height() / own.Height());
    if (own.LocalScale().x != scale) own.SetLocalScale({scale, scale, 1});
}

}  // namespace Engine
