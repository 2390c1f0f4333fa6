#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/player/PlayerInputSnapshot.h"

namespace Vornhelm::Tarnwick::Controls {

/// Simulates a player's input: wanders about, looks around and fires now and then.
class RandomInputsSimulator : public Component {
    REFLECTED(RandomInputsSimulator, Component)

  public:
    Player::PlayerInputSnapshot ReadInput() const;

  protected:
    void WhenEnabled() override;
    void EachFrame() override;

  private:
    // Seconds until it looks, or goes, in another direction; 0 means in every frame.
    float _aimAngleChangeDuration = 1.5f;
    float _moveDirectionChangeDuration = 2;

    double _lastAimChange = 0, _lastMoveChange = 0;
    Vector2 _aimTarget, _aim, _formerAim;  // degrees: up, and to the right
    Vector2 _moveTarget, _move;
    bool _fires = false;
};

}  // namespace Vornhelm::Tarnwick::Controls
