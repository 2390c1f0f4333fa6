#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/data/MessageRecord.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Animation {

/// A transition that is shown as a cross-fade on all clients, identified by its user name in the animator's
/// controller. Several of the controller's transitions may share a name.
struct TransitionDefinition : MessageRecord<TransitionDefinition> {
    RECORD(TransitionDefinition)
    std::string name;
    float duration = 0;  // in units of the previous state's length
    float offset = 0;    // where in the new state it starts

    /// Computed on first use.
    int32_t NameHash() const;

    static void Exchange(auto& codec, auto& m) { codec(m.name, m.duration, m.offset); }

  private:
    mutable int32_t _nameHash = 0;
};

/// A state that is replaced with a different one when another player is seen from outside.
struct StateRemapEntry {
    RECORD(StateRemapEntry)
    int32_t sourceStateHash = 0;
    int32_t targetStateHash = 0;
};

/// A state that other players' animators only enter by themselves, never from a snapshot.
struct ExcludedState {
    RECORD(ExcludedState)
    std::string stateName;
};

/// How all players' animators work, and what other clients see of them:
/// assets/Settings/PlayerAnimationConfig.yaml.
class PlayerAnimationConfig : public Asset {
    REFLECTED(PlayerAnimationConfig, Asset)

  public:
    AssetRef<AnimatorController> animatorController;
    AssetRef<Model> avatar;
    std::vector<TransitionDefinition> transitionList;
    /// The float parameters that are not sent.
    std::vector<std::string> nonSyncParatetres;
    std::vector<StateRemapEntry> StateRemaper;
    std::vector<ExcludedState> ExcludedStates;
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
