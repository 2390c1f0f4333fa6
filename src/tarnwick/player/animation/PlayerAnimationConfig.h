#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/data/MessageRecord.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Animation {

/// A transition by which all clients know that a state was faded into, by its user name in the animator's
/// controller. Several of the controller's transitions may share a name.
struct TransitionDefinition : MessageRecord<TransitionDefinition> {
    RECORD(TransitionDefinition)
    std::string name;
    float duration = 0;  // in parts of the former state's length
    float offset = 0;    // where in the new state it starts

    /// Reckoned at its first use.
    int32_t NameHash() const;

    static void Exchange(auto& codec, auto& m) { codec(m.name, m.duration, m.offset); }

  private:
    mutable int32_t _nameHash = 0;
};

/// A state that is shown in place of another on other players.
struct StateRemapEntry {
    RECORD(StateRemapEntry)
    int32_t sourceStateHash = 0;
    int32_t targetStateHash = 0;
};

/// A state that other players' animators only come to by themselves.
struct ExcludedState {
    RECORD(ExcludedState)
    std::string stateName;
};

/// How all players' animators work, and what of them other players see:
/// assets/Settings/PlayerAnimationConfig.
class PlayerAnimationConfig : public Asset {
    REFLECTED(PlayerAnimationConfig, Asset)

  public:
    AssetRef<AnimatorController> animatorController;
    AssetRef<Model> avatar;
    std::vector<TransitionDefinition> transitionList;
    /// Parameters that are neither sent nor set.
    std::vector<std::string> nonSyncParatetres;
    std::vector<StateRemapEntry> StateRemaper;
    std::vector<ExcludedState> ExcludedStates;
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
