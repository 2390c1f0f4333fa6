#pragma once

#include "tarnwick/player/movement/CurveParameters.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// How players move: assets/Player/Player. Speeds in metres per second, times in seconds.
struct MovementTuning {
    RECORD(MovementTuning)

    struct WalkTuning {
        RECORD(WalkTuning)
        float speedFactor = 1;  // times baseSpeed, walking and standing
    };
    /// Turning on the spot, once he looks more than 60° away from where his feet point.
    struct TurnTuning {
        RECORD(TurnTuning)
        Curve smallTurnCurve;  // how much of the way is done, both over 0 to 1, for a turn of 60°
        float shortestTurnTime = 0;
        Curve largeTurnCurve;  // for a turn of 180°; between them both are mixed
        float longestTurnTime = 0;
    };
    struct CrouchTuning {
        RECORD(CrouchTuning)
        float speedFactor = 1;
        CurveParameters stanceCurve;  // from 1 standing to 0 crouched
    };
    struct JumpTuning {
        RECORD(JumpTuning)
        float takeoffSpeed = 0;  // he falls with 16 m/s²: 5.6 takes him 1 m high
        CurveParameters takeoffAirCurve;
        CurveParameters landingAirCurve;  // below 0 his knees are bent
        CurveParameters airSpeedCurve;    // the least speed along the ground, by the time in the air
    };
    /// The body that walls and floors stop. Its radius and the steps that it climbs are the capsule's own.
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

    float baseSpeed = 0;  // with full input and the fastest weapon
    float inputAcceleration =
        0;  // how much of the full input he gains or loses in a second; 0: he never moves
    WalkTuning walk;
    TurnTuning turn;
    CrouchTuning crouch;
    JumpTuning jump;
    CapsuleTuning capsule;
    InitialCurves initialCurves;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
