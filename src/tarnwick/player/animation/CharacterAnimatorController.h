#pragma once

#include "engine/animation/AnimatorController.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Animation {

/// How characters move: assets/Player/Character.yaml. The families of states that name no weapons get all
/// that players can hold, each by the clips that there are for it. A weapon without clips of its own plays
/// those of the one whose folder its own is like.
class CharacterAnimatorController : public AnimatorController {
    REFLECTED(CharacterAnimatorController, AnimatorController)

  protected:
    std::vector<Family::Member> Members() const override;
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
