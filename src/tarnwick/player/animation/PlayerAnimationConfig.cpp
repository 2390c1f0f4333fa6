#include "tarnwick/player/animation/PlayerAnimationConfig.h"

namespace Vornhelm::Tarnwick::Player::Animation {

FIELDS(TransitionDefinition, name, duration, offset)
FIELDS(StateRemapEntry, sourceStateHash, targetStateHash)
FIELDS(ExcludedState, stateName)
FIELDS(PlayerAnimationConfig, animatorController, avatar, transitionList, nonSyncParatetres, StateRemaper,
       ExcludedStates)

int32_t TransitionDefinition::NameHash() const {
    if (_nameHash == 0) _nameHash = AnimatorHash(name);
    return _nameHash;
}

}  // namespace Vornhelm::Tarnwick::Player::Animation
