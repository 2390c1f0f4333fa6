#pragma once

#include "engine/physics/PhysicsListeners.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Feels what is close below the own player: he stands on it, although his capsule may not touch it.
class Trigger : public Component, public TriggerListener {
    REFLECTED(Trigger, Component)

  public:
    /// Something was there since the last frame.
    bool IsTouching() const { return _isTouching; }

    void OnTriggerStays(const Ref<Collider>& other) override { _isTouching = _hasContact = true; }

  protected:
    void WhenCreated() override;
    void EachFrame() override { _isTouching = std::exchange(_hasContact, false); }

  private:
    bool _isTouching = false;
    bool _hasContact = false;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
