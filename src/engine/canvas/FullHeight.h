#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Scales itself up, with everything below it, to its parent's height: for pictures that fill the screen, and
/// for what has to fit the scene behind it. Only windows narrower than 4:3 need this: in all others, a canvas
/// is 1080 units high.
class FullHeight : public Component {
    REFLECTED(FullHeight, Component)

  protected:
    void WhenEnabled() override { Grow(); }
    void EachFrame() override { Grow(); }

  private:
    void Grow();
};

}  // namespace Engine
