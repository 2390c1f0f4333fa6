#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Scales itself up, with everything below it, to its parent's height: for pictures that fill the screen, and
/// for what has to fit the scene behind it. Only windows narrower than 4:3 are higher than 1080 units.
class FullHeight : public Component {
    REFLECTED(FullHeight, Component)

  protected:
    void WhenEnabled() override { Grow(); }
    void EachFrame() override { Grow(); }

  private:
    void Grow();
};

}  // namespace Engine
