#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

/// The bomb's explosion dazzles whoever is near.
class BombExplosionEffect : public Component {
    REFLECTED(BombExplosionEffect, Component)

  public:
    void Play();
    /// Leaves the colours as they are.
    void Stop();
    void PlayCameraAnimation();
};

}  // namespace Vornhelm::Tarnwick::Effects
