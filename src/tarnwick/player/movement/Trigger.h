#pragma once

#include "engine/physics/PhysicsListeners.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Detects what is close below the local player, who stands on it even if the capsule does not touch it.
class Trigger : public Component, public TriggerListener {
    REFLECTED(Trigger, Component)

  public:
    /// Whether something was there in the last physics step, which may be some frames ago.
    bool IsTouching() const { return _isTouching; }

    void OnTriggerStays(const Ref<Collider>& other) override { _isTouching = true; }

  protected:
    void WhenCreated() override;
    void EachPhysicsStep() override { _isTouching = false; }

  private:
    bool _isTouching = false;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
