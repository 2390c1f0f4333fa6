#pragma once

#include "engine/canvas/Canvas.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// A toggle for a canvas with developer tools, to be used by a control in a scene.
class GameProfileTools : public Component {
    REFLECTED(GameProfileTools, Component)

  public:
    /// Looks for the object ProfileTools if no canvas is set, and does nothing if there is none.
    void Toggle();

  private:
    Ref<Canvas> _canvas;
};

}  // namespace Vornhelm::Tarnwick::Game
