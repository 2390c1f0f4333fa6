#pragma once

#include "tarnwick/player/animation/AnimatorLayerState.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Animation {

/// The animator's input for one step. It is empty: movement, aim and weapon set the animator's parameters.
struct BodyAnimationInput : MessageRecord<BodyAnimationInput> {
    static void Exchange(auto& codec, auto& m) {}
};

/// The state of a player's animator.
struct AnimatorStateMessage : MessageRecord<AnimatorStateMessage> {
    // --- Sent to other clients. AnimatorSync checks whether the counts fit the local animator. ---
    std::vector<AnimatorLayerState> Layers;
    /// The float parameters in the controller's order, except those that PlayerAnimationConfig excludes. They
    /// are sent with three decimals, within ±32.767.
    std::vector<float> Floats;

    /// The snapshot's time, not sent here. Set it before reading: all layers get it.
    float Time = 0;

    static void Exchange(auto& codec, auto& m) {
        auto layerCount = uint8_t(m.Layers.size()), floatCount = uint8_t(m.Floats.size());
        codec(layerCount, floatCount);
        if constexpr (IsReading<decltype(codec)>) {
            m.Floats.assign(codec.Reader().CheckCount(floatCount, 2), 0);
            m.Layers.assign(codec.Reader().CheckCount(layerCount, 15), {});
        }
        for (auto& value : m.Floats) codec(Thousandths(value));
        for (auto& layer : m.Layers) codec(layer);
        if constexpr (IsReading<decltype(codec)>) {
            for (size_t i = 0; i < m.Layers.size(); i++) {
                m.Layers[i].Time = m.Time;
                m.Layers[i].Layer = int(i);
            }
        }
    }
    AnimatorStateMessage Clone() const { return *this; }
};

struct AnimationSnapshot : SnapshotPart<AnimationSnapshot> {
    AnimatorStateMessage State;

    static void Exchange(auto& codec, auto& m) {
        if constexpr (IsReading<decltype(codec)>) m.State.Time = m.Time;
        codec(m.State);
    }
    AnimationSnapshot Clone() const { return *this; }
};

/// Interpolates the progress of each layer's state, and changes the state when the sender's changed.
class BodyAnimationInterpolator : public SnapshotInterpolator<AnimationSnapshot> {
  public:
    /// Returns the same record each time. Snapshots of different animators are not blended: the later one is
    /// used.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;

  private:
    const SnapshotRef _result = std::make_shared<AnimationSnapshot>();
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
