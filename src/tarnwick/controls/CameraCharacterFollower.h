#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

/// Keeps a camera three metres behind a target, and lets the player rotate it around the target. Disabled
/// until there is one.
class CameraCharacterFollower : public Component {
    REFLECTED(CameraCharacterFollower, Component)

  public:
    void SetTarget(const Ref<Transform>& target);

  protected:
    void WhenCreated() override { SetEnabled(false); }
    void EachFrame() override;

  private:
    Vector2 GetLookInput() const;
    void Rotate(const Vector2& look);

    Ref<Transform> _target;
};

}  // namespace Vornhelm::Tarnwick::Effects
