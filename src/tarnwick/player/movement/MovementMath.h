#pragma once

#include "tarnwick/player/movement/SmoothedValue.h"

namespace Vornhelm::Tarnwick::Player::Movement {

using Engine::Vector2;
using Engine::Vector3;

/// What a player's movement reckons with from step to step. MovementController fills in what a step begins
/// with and what came of it; the states do the rest.
struct MovementMath {
    // --- What he wants: to the right and forward, at most 1 long ---

    Vector2 targetInput;
    SmoothedValue<Vector2> smoothedInput;  // follows it as fast as he can run up and stop

    // --- How fast he may be, in metres per second ---

    float maxSpeed = 0;
    float stanceSpeedFactor = 0;  // of walking or crouching
    float weaponSpeedFactor = 1;  // 1 for the lightest ones

    // --- This step ---

    Vector3 stepDisplacement;  // where he will try to go; metres
    Vector3 moveDirection;     // in the world; in the air that of the take-off

    // --- The last step ---

    float stepTime = 0;
    Vector3 positionBefore;
    Vector3 positionAfter;

    // --- Another player: what his snapshot says holds until the next step ---

    bool hasOverrideVelocity = false;
    Vector3 overrideVelocity;

    // --- What the animator shows ---

    Vector2 animVelocity;  // as his model sees it, in units of the full speed
    Vector2 takeoffAnimVelocity;
    SmoothedValue<float> stanceWeight{1};  // 0 crouched, 1 standing
    SmoothedValue<float> airWeight;        // −1 with bent knees, 0 on the ground, 1 flying

    /// A new life: at rest and upright. What he holds and wants stays.
    void Reset(const Vector3& position);

    Vector3 Displacement() const { return positionAfter - positionBefore; }
    /// Metres per second; zero before the first step.
    Vector3 Velocity() const;
    /// Its length along the ground. Not a number before the first step, and so neither above nor below
    /// anything: no state may change for it.
    float HorizontalSpeed() const;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
