#pragma once

#include "engine/drawing/Camera.h"

namespace Vornhelm::Tarnwick::Effects {

class EffectsEmitters {
  public:
    /// Prepares all effects of a level, so that the game does not stall at the first shot.
    static void Setup(const Engine::Ref<Engine::Camera>& camera);
};

}  // namespace Vornhelm::Tarnwick::Effects
