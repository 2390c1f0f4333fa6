#pragma once

#include "tarnwick/player/movement/SmoothedValue.h"

namespace Vornhelm::Tarnwick::Player::Movement {

using Engine::Vector2;
using Engine::Vector3;

/// The values from which a player's movement is computed, step by step. MovementController sets a step's
/// input and its result; the states do the rest.
struct MovementMath {
    // --- The input: to the right and forward, at most 1 long ---

    Vector2 targetInput;
    SmoothedValue<Vector2> smoothedInput;  // follows the input as fast as the player can accelerate and stop

    // --- The highest speed and its factors ---

    float maxSpeed = 0;           // metres per second, without the weapon's factor
    float stanceSpeedFactor = 0;  // for walking or crouching
    float weaponSpeedFactor = 1;  // 1 for the lightest weapons

    // --- This step ---

    Vector3 stepDisplacement;  // how far the player will try to move, in metres
    Vector3 moveDirection;     // in the world; in the air, that of the take-off

    // --- The last step ---

    float stepTime = 0;
    Vector3 positionBefore;
    Vector3 positionAfter;

    // --- Other players: the last snapshot's velocity ---

    bool hasOverrideVelocity = false;
    Vector3 overrideVelocity;

    // --- What the animator shows ---

    Vector2 animVelocity;  // in the model's frame, in units of full speed
    Vector2 takeoffAnimVelocity;
    SmoothedValue<float> stanceWeight{1};  // 0 crouched, 1 standing
    SmoothedValue<float> airWeight;        // −1 with bent knees, 0 on the ground, 1 in a jump

    /// Starts a new life, at rest and upright. The input and the weapon's factor stay.
    void Reset(const Vector3& position);

    Vector3 Displacement() const { return positionAfter - positionBefore; }
    /// Metres per second; zero before the first step.
    Vector3 Velocity() const;
    /// The speed along the ground. Before the first step it is not a number, which is neither above nor below
    /// any limit, so no state changes because of it.
    float HorizontalSpeed() const;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
