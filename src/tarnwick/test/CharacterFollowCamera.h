#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

/// Keeps a camera at a fixed offset from a target and aims it at the target.
class CharacterFollowCamera : public Component {
    REFLECTED(CharacterFollowCamera, Component)

  public:
    void SetTarget(const Ref<Transform>& target) { _target = target; }

  protected:
    void EachFrame() override;

  private:
    Ref<Transform> _target;
    float _height = 1.5f, _distance = 2;  // metres
    float _yaw = 0;                       // degrees
};

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
