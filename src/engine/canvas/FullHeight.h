#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Grows, with all below it, until it is as high as its parent: for pictures that fill the screen, and for
/// what has to fit the scene behind it. Only a window that is narrower than 4:3 is higher than 1080 units.
class FullHeight : public Component {
    REFLECTED(FullHeight, Component)

  protected:
    void WhenEnabled() override { Grow(); }
    void EachFrame() override { Grow(); }

  private:
    void Grow();
};

}  // namespace Engine
