#pragma once

#include "engine/drawing/Camera.h"

namespace Vornhelm::Tarnwick::Effects {

class EffectsEmitters {
  public:
    /// Prepares the effects of shots and hits, so that the game does not stall at the first one.
    static void Setup(const Engine::Ref<Engine::Camera>& camera);
};

}  // namespace Vornhelm::Tarnwick::Effects
