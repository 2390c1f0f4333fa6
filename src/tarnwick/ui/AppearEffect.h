#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Makes its object grow to its full size each time it is shown, to draw the player's attention.
class AppearEffect : public Component {
    REFLECTED(AppearEffect, Component)

  protected:
    void WhenCreated() override { _fullScale = GetTransform()->LocalScale(); }
    void WhenEnabled() override;
    void EachFrame() override;

  private:
    float _from = 0.8f;  // the initial size, as a fraction of the full one
    float _seconds = 0.2f;

    Vector3 _fullScale;
    double _start = 0;
    bool _isGrown = false;
};

}  // namespace Vornhelm::Tarnwick
