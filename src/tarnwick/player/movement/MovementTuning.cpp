#include "tarnwick/player/movement/MovementTuning.h"

namespace Vornhelm::Tarnwick::Player::Movement {

FIELDS(CurveParameters, Curve, Scale, Duration, Id)
FIELDS(MovementTuning::WalkTuning, speedFactor)
FIELDS(MovementTuning::TurnTuning, smallTurnCurve, shortestTurnTime, largeTurnCurve, longestTurnTime)
FIELDS(MovementTuning::CrouchTuning, speedFactor, stanceCurve)
FIELDS(MovementTuning::JumpTuning, takeoffSpeed, takeoffAirCurve, landingAirCurve, airSpeedCurve)
FIELDS(MovementTuning::CapsuleTuning, standCenter, standHeight, crouchCenter, crouchHeight)
FIELDS(MovementTuning::InitialCurves, spareCurve, airCurve)
FIELDS(MovementTuning, baseSpeed, inputAcceleration, walk, turn, crouch, jump, capsule, initialCurves)

}  // namespace Vornhelm::Tarnwick::Player::Movement
