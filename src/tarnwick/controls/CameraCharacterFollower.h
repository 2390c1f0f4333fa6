#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

/// Keeps a camera three metres from a target, or closer if there is a wall, and lets the player rotate it
/// around the target. Disabled until there is a target.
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
