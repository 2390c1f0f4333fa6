#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

/// A new life begins in cool, bright colours.
class PlayerSpawnEffect : public Component {
    REFLECTED(PlayerSpawnEffect, Component)

  public:
    void Play();
    void PlayCameraAnimation();
};

}  // namespace Vornhelm::Tarnwick::Effects
