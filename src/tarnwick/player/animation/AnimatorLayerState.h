#pragma once

#include <cmath>

#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Animation {

/// The state of one layer of a player's animator. Times are seconds on that player's clock.
struct AnimatorLayerState : MessageRecord<AnimatorLayerState> {
    // --- Sent to other clients: 15 bytes, 23 with a transition ---
    int32_t StateHash = 0;  // of the state's name; during a transition, of its target
    /// In units of the state's length. Only the fraction is sent, in thousandths.
    float NormalizedTime = 0;
    float StateStartTime = 0;
    float NormalizedRate = 0;  // state lengths per second
    /// Whether the layer came into this state less than 0.7 s ago, by a transition that PlayerAnimationConfig
    /// lists.
    bool InTransition = false;
    float TransitionDuration = 0;  // in units of the previous state's length
    float TransitionOffset = 0;    // where in the state it started

    // --- Not sent: set by the code that uses the record ---
    float Time = 0;  // of the snapshot
    int32_t Layer = 0;
    bool Received = false;  // from another player, not from the animator here

    static void Exchange(auto& codec, auto& m) {
        float fraction = m.NormalizedTime - std::trunc(m.NormalizedTime);
        codec(m.StateHash, Thousandths(fraction), m.StateStartTime, m.NormalizedRate, m.InTransition);
        if constexpr (IsReading<decltype(codec)>) m.NormalizedTime = fraction;
        if (m.InTransition) codec(m.TransitionDuration, m.TransitionOffset);
    }
    AnimatorLayerState Clone() const { return *this; }
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
