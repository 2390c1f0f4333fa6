#pragma once

#include "engine/physics/PhysicsListeners.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Feels what is close below the own player: he stands on it, although his capsule may not touch it.
class Trigger : public Component, public TriggerListener {
    REFLECTED(Trigger, Component)

  public:
    /// Something was there at the last step of physics: many frames have none.
    bool IsTouching() const { return _isTouching; }

    void OnTriggerStays(const Ref<Collider>& other) override { _isTouching = true; }

  protected:
    void WhenCreated() override;
    void EachPhysicsStep() override { _isTouching = false; }

  private:
    bool _isTouching = false;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
