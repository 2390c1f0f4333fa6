#pragma once

#include "engine/scene/Transform.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Turns an object with the finger, or with the mouse while its left button is held.
class InspectRotation : public Component {
    REFLECTED(InspectRotation, Component)

  public:
    /// Returns the object to turn, or null.
    const Ref<Transform>& Target() const { return _target; }
    void SetTarget(const Ref<Transform>& target) { _target = target; }

  protected:
    void EachFrame() override;

  private:
    void Turn(Vector2 movement, float rate);

    float _rotationRate = 3;  // degrees per unit of the mouse's axes
    float _touchRate = 3;     // degrees per pixel that a finger moves

    Ref<Transform> _target;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
