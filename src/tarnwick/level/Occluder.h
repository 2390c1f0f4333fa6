#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

/// A box in a thick wall: players behind it are neither drawn nor animated.
class Occluder : public Component {
    REFLECTED(Occluder, Component)

  protected:
    void WhenCreated() override;

  private:
    bool _isHidden = false;  // for level editors; the game does not read it
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
