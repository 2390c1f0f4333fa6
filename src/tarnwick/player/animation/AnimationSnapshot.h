#pragma once

#include "tarnwick/player/animation/AnimatorLayerState.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Animation {

/// What moves an animator during one step: nothing of its own. Movement, aim and weapon set its parameters.
struct BodyAnimationInput : MessageRecord<BodyAnimationInput> {
    static void Exchange(auto& codec, auto& m) {}
};

/// What a player's animator shows.
struct AnimatorStateMessage : MessageRecord<AnimatorStateMessage> {
    // --- What travels. Nobody has checked yet whether the counts fit the animator here. ---
    std::vector<AnimatorLayerState> Layers;
    /// In the controller's order, without those that PlayerAnimationConfig excludes; ±32.767
    /// with three decimals.
    std::vector<float> Floats;

    /// Of the snapshot; to be set before it is read. All layers get it.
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

/// Lets each state go on at its own speed, and change when the owner's did.
class BodyAnimationInterpolator : public SnapshotInterpolator<AnimationSnapshot> {
  public:
    /// The same record each time. Snapshots of different animators are not blended: the later one holds.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;

  private:
    const SnapshotRef _result = std::make_shared<AnimationSnapshot>();
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
