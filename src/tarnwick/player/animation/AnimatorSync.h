#pragma once

#include <unordered_set>

#include "tarnwick/player/animation/AnimationSnapshot.h"
#include "tarnwick/player/animation/PlayerAnimationConfig.h"

namespace Engine {
class Animator;
}

namespace Vornhelm::Tarnwick::Player::Animation {

/// Makes the animators of one player show the same on all clients. Floats and the layers' states are sent.
/// Bools, integers and triggers are not: other clients show the states that they lead to.
/// PlayerAnimationConfig lists further exceptions.
class AnimatorSync {
  public:
    // --- Set-up ---

    /// Called once for each player object.
    void Setup(const AssetRef<PlayerAnimationConfig>& config);
    /// Called for each model that comes to represent the player.
    void Initialize(const Ref<Animator>& animator);
    /// Enabled in third person; see PlayerAnimationConfig::StateRemaper.
    void SetRemapEnabled(bool isEnabled) { _isRemapEnabled = isEnabled; }

    // --- The local player ---

    /// Records which layers have changed their state. `time` is on the player's clock.
    void Record(float time);
    /// Fills the message with the animator's current state.
    void Capture(AnimatorStateMessage& message) const;

    // --- Other players ---

    /// Shows the message's state if the player is visible. Drops a message that doesn't fit the animator.
    void Apply(const AnimatorStateMessage& message, bool isVisible);
    /// Returns the state from the last message, or null before the first one.
    const AnimatorLayerState* AppliedLayerState(int layer) const;

  private:
    /// How a layer came into its current state.
    struct LayerChangeRecord {
        int32_t stateHash = -1;
        float time = 0;
        bool isTransition = false;
        float duration = 0, offset = 0;
    };

    AnimatorLayerState CaptureLayer(int layer) const;
    const TransitionDefinition* FindTransition(int32_t nameHash) const;
    void Remap(AnimatorLayerState& state) const;
    void Show(const AnimatorLayerState& state);

    AssetRef<PlayerAnimationConfig> _config;
    std::vector<int32_t> _floats;  // hashes of the parameters that are sent, in the controller's order
    std::unordered_set<int32_t> _excludedStates;
    Ref<Animator> _animator;
    std::vector<LayerChangeRecord> _changes;  // one for each layer
    float _time = 0;
    bool _isRemapEnabled = true;

    AnimatorStateMessage _applied;
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
