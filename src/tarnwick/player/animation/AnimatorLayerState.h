#pragma once

#include <cmath>

#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Animation {

/// What one layer of a player's animator shows. Times are seconds on its player's clock.
struct AnimatorLayerState : MessageRecord<AnimatorLayerState> {
    // --- What travels: 15 bytes, 23 with a transition ---
    int32_t StateHash = 0;  // of the state's name; during a transition that of its target
    /// In parts of the state's length. Only the fraction travels, in thousandths.
    float NormalizedTime = 0;
    float StateStartTime = 0;
    float NormalizedRate = 0;  // parts of the length in one second
    /// It came into this state less than 0.7 s ago, by a transition that PlayerAnimationConfig lists.
    bool InTransition = false;
    float TransitionDuration = 0;  // in parts of the former state's length
    float TransitionOffset = 0;    // where in the state it started

    // --- What whoever holds the record adds ---
    float Time = 0;  // of the snapshot
    int32_t Layer = 0;
    bool Received = false;  // it comes from another player, not from the animator here

    static void Exchange(auto& codec, auto& m) {
        float fraction = m.NormalizedTime - std::trunc(m.NormalizedTime);
        codec(m.StateHash, Thousandths(fraction), m.StateStartTime, m.NormalizedRate, m.InTransition);
        if constexpr (IsReading<decltype(codec)>) m.NormalizedTime = fraction;
        if (m.InTransition) codec(m.TransitionDuration, m.TransitionOffset);
    }
    AnimatorLayerState Clone() const { return *this; }
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
