#pragma once

#include "engine/data/MessageRecord.h"
#include "tarnwick/core/StateTracker.h"

/// The data of a player's movement states; angles in degrees, times in seconds. None of it is sent with
/// snapshots: other clients only need to know the current state.
namespace Vornhelm::Tarnwick::Player::Movement {

using Engine::MessageRecord;
using Engine::Packed;
using Engine::Vector3;

enum class CrouchPhase : int32_t { Moving = 0, Idle = 1, NotStated = 2 };
enum class IdlePhase : int32_t { Rotating = 0, Standing = 1, NotStated = 2 };
enum class JumpPhase : int32_t { Starting = 1, Landing = 2, NotStated = 3 };

struct CrouchStateRecord : MessageRecord<CrouchStateRecord> {
    bool stopped = false;  // the player came to rest while in the phase Moving
    float stoppedAt = 0;
    StateTracker<CrouchPhase> phase{CrouchPhase::NotStated};

    static void Exchange(auto& codec, auto& m) {
        codec(m.stopped, m.stoppedAt, Packed(m.phase.Current), Packed(m.phase.Previous), m.phase.ChangeTime,
              m.phase.Changed);
    }
};

struct IdleStateRecord : MessageRecord<IdleStateRecord> {
    Vector3 rootEuler;    // the object's rotation when the player came to rest
    float yaw = 0;        // of the model, in the world
    float turnBlend = 0;  // 0 for a turn of 60°, 1 for one of 180°
    float turnTime = 0;
    float turnAngle = 0;  // to the right
    float startYaw = 0;
    StateTracker<IdlePhase> phase{IdlePhase::NotStated};

    static void Exchange(auto& codec, auto& m) {
        codec(m.rootEuler, m.yaw, m.turnBlend, m.turnTime, m.turnAngle, m.startYaw, Packed(m.phase.Current),
              Packed(m.phase.Previous), m.phase.ChangeTime, m.phase.Changed);
    }
};

struct JumpStateRecord : MessageRecord<JumpStateRecord> {
    float verticalSpeed = 0;  // metres per second
    float fallStart = 0;
    float fallTime = 0;
    StateTracker<JumpPhase> phase{JumpPhase::NotStated};

    static void Exchange(auto& codec, auto& m) {
        codec(m.verticalSpeed, m.fallStart, m.fallTime, Packed(m.phase.Current), Packed(m.phase.Previous),
              m.phase.ChangeTime, m.phase.Changed);
    }
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
