#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"

namespace Vornhelm::Tarnwick::Inventory {

/// An empty magazine: attached to a hand, then thrown away, and destroyed after a while.
class MagazineController : public Component {
    REFLECTED(MagazineController, Component)

  public:
    void Attach(const Ref<Transform>& hand);
    /// The magazine keeps a third of the speed that it had in the hand.
    void Throw();

  protected:
    void EachFrame() override;

  private:
    enum class MagazineState { NotStated, Attached, Thrown };

    TransformMessage _attachPose;  // in the hand
    float _lifetime = 0;           // seconds after the throw

    MagazineState _state = MagazineState::NotStated;
    double _throwTime = 0;
    Vector3 _velocity;
    Vector3 _lastPosition;
};

}  // namespace Vornhelm::Tarnwick::Inventory
