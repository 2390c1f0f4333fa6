#pragma once

#include <unordered_set>

#include "tarnwick/player/animation/AnimationSnapshot.h"
#include "tarnwick/player/animation/PlayerAnimationConfig.h"

namespace Engine {
class Animator;
}

namespace Vornhelm::Tarnwick::Player::Animation {

/// Makes the animators of one player show the same on all clients. Floats and the layers' states travel;
/// bools, integers and triggers show in the states that they lead to. PlayerAnimationConfig says what is left
/// out.
class AnimatorSync {
  public:
    // --- Set-up ---

    /// Once for each player.
    void Setup(const AssetRef<PlayerAnimationConfig>& config);
    /// For each model that stands for him.
    void Initialize(const Ref<Animator>& animator);
    /// In third person some states stand for others; see PlayerAnimationConfig::StateRemaper.
    void SetRemapEnabled(bool isEnabled) { _isRemapEnabled = isEnabled; }

    // --- The own player ---

    /// Notes which layers have come into another state. Times are on the player's clock.
    void Record(float time);
    /// Fills the message with what was shown at the last Record.
    void Capture(AnimatorStateMessage& message) const;

    // --- Another player ---

    /// Shows what the message says, if he is seen. One that fits another animator is dropped.
    void Apply(const AnimatorStateMessage& message, bool isVisible);
    /// What the last message said; null before the first one.
    const AnimatorLayerState* AppliedLayerState(int layer) const;

  private:
    /// How a layer came into its present state.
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
    std::vector<int32_t> _floats;  // hashes of those that travel, in the controller's order
    std::unordered_set<int32_t> _excludedStates;
    Ref<Animator> _animator;
    std::vector<LayerChangeRecord> _changes;  // one for each layer
    float _time = 0;
    bool _isRemapEnabled = true;

    AnimatorStateMessage _applied;
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
