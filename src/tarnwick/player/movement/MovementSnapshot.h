#pragma once

#include "tarnwick/player/movement/MovementStateId.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// What moves a player during one step.
struct MovementInput : MessageRecord<MovementInput> {
    float MoveX = 0;  // to the right, −1 to 1; longer than 1 together with MoveY, both are shortened
    float MoveY = 0;  // forward
    bool Crouch = false;
    bool Jump = false;

    static void Exchange(auto& codec, auto& m) { codec(m.MoveX, m.MoveY, m.Crouch, m.Jump); }
};

enum class MovementEventKind : uint8_t { Crouched = 0, Jumped = 1, Landed = 2, StoodUp = 3 };

struct MovementEventData : MessageRecord<MovementEventData> {
    float Value = 0;  // Landed: seconds since the fall began

    static void Exchange(auto& codec, auto& m) { codec(m.Value); }
};
/// Its kind is a MovementEventKind.
using MovementEvent = TimedEventMessage<MovementEventData>;
using MovementEvents = std::vector<MovementEvent>;

/// Where a player is and how he moves. All fields travel.
struct MovementSnapshot : SnapshotPart<MovementSnapshot> {
    Vector3 Position;    // of his object, in the world
    Vector3 ModelEuler;  // his model's rotation on the object, in degrees
    Vector3 Velocity;    // metres per second
    MovementStateId State = MovementStateId::Walk;
    float StateTime = 0;  // when he came into that state, on his clock
    /// What happened since his last snapshot, at most 255. Blended snapshots share the list of the later one:
    /// the same list (not an equal one) means the same events. Never null.
    std::shared_ptr<const MovementEvents> Events = std::make_shared<MovementEvents>();

    static void Exchange(auto& codec, auto& m) {
        codec(m.Position, m.ModelEuler, m.Velocity, As<uint8_t>(m.State), m.StateTime);
        if constexpr (IsReading<decltype(codec)>) {
            MovementEvents events;
            codec(Counted<uint8_t>(events));
            m.Events = std::make_shared<MovementEvents>(std::move(events));
        } else {
            codec(Counted<uint8_t>(*m.Events));
        }
    }
};

/// States change at the moment at which the owner changed them, not between two snapshots.
class MovementInterpolator : public SnapshotInterpolator<MovementSnapshot> {
  public:
    /// A new snapshot each time, with the events of the later one.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;
};

/// Where a state machine stands. It travels with nothing yet.
struct MovementStatePair : MessageRecord<MovementStatePair> {
    MovementStateId Current = MovementStateId::Walk;
    MovementStateId Previous = MovementStateId::Walk;

    static void Exchange(auto& codec, auto& m) { codec(Packed(m.Current), Packed(m.Previous)); }
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
