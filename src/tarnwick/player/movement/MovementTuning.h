#pragma once

#include "tarnwick/player/movement/CurveParameters.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// How players move: assets/Player/Player. Speeds in metres per second, times in seconds.
struct MovementTuning {
    RECORD(MovementTuning)

    struct WalkTuning {
        RECORD(WalkTuning)
        float speedFactor = 1;  // multiplies baseSpeed, walking and standing
    };
    /// Turning on the spot, once the player looks more than 60° away from where the feet point.
    struct TurnTuning {
        RECORD(TurnTuning)
        Curve smallTurnCurve;  // progress of the turn over time, both 0 to 1, for a turn of 60°
        float shortestTurnTime = 0;
        Curve largeTurnCurve;  // for a turn of 180°; turns in between mix both
        float longestTurnTime = 0;
    };
    struct CrouchTuning {
        RECORD(CrouchTuning)
        float speedFactor = 1;
        CurveParameters stanceCurve;  // from 1 standing to 0 crouched
    };
    struct JumpTuning {
        RECORD(JumpTuning)
        float takeoffSpeed = 0;  // gravity is 16 m/s²: with 5.6, players jump 1 m high
        CurveParameters takeoffAirCurve;
        CurveParameters landingAirCurve;  // values below 0 bend the knees
        CurveParameters airSpeedCurve;    // the lowest speed along the ground, by time in the air
    };
    /// The capsule that collides with walls and floors. Its radius and step height are set on
    /// CharacterCapsule.
    struct CapsuleTuning {
        RECORD(CapsuleTuning)
        Vector3 standCenter;
        float standHeight = 0;
        Vector3 crouchCenter;
        float crouchHeight = 0;
    };
    struct InitialCurves {
        RECORD(InitialCurves)
        CurveParameters spareCurve;
        CurveParameters airCurve;  // at the beginning of a life
    };

    float baseSpeed = 0;          // with full input and the fastest weapon
    float inputAcceleration = 0;  // share of the full input gained or lost per second; with 0 nobody moves
    WalkTuning walk;
    TurnTuning turn;
    CrouchTuning crouch;
    JumpTuning jump;
    CapsuleTuning capsule;
    InitialCurves initialCurves;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
