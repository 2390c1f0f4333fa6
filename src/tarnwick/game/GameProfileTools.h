#pragma once

#include "engine/canvas/Canvas.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// Lets a control of a scene show and hide a canvas with tools for developers.
class GameProfileTools : public Component {
    REFLECTED(GameProfileTools, Component)

  public:
    /// Without a canvas of its own it looks for the object ProfileTools; nothing happens when there is none.
    void Toggle();

  private:
    Ref<Canvas> _canvas;
};

}  // namespace Vornhelm::Tarnwick::Game
