#pragma once

#include "engine/animation/AnimatorController.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Animation {

/// How characters move: assets/Player/Character.yaml. In each layer, a weapon joins the first family that
/// lists no members and for whose states it has clips. A weapon without clips of its own uses those of the
/// weapon that its file names under `like`.
class CharacterAnimatorController : public AnimatorController {
    REFLECTED(CharacterAnimatorController, AnimatorController)

  protected:
    std::vector<Family::Member> Members() const override;
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
