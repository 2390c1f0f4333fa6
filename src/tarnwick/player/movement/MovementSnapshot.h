#pragma once

#include "tarnwick/player/movement/MovementStateId.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// The input for one step of a player's movement.
struct MovementInput : MessageRecord<MovementInput> {
    float MoveX = 0;  // to the right, −1 to 1; (MoveX, MoveY) is clamped to length 1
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

/// A player's position and movement. All fields are sent.
struct MovementSnapshot : SnapshotPart<MovementSnapshot> {
    Vector3 Position;    // of the player's object, in the world
    Vector3 ModelEuler;  // the model's rotation on the object, in degrees
    Vector3 Velocity;    // metres per second
    MovementStateId State = MovementStateId::Walk;
    float StateTime = 0;  // when the state was entered, on the player's clock
    /// The events since the last snapshot. Interpolated snapshots share the list of the later one: the same
    /// list (not an equal one) means the same events. Never null.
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

/// States change at the time at which the owner changed them, not at that of a snapshot.
class MovementInterpolator : public SnapshotInterpolator<MovementSnapshot> {
  public:
    /// Returns a new snapshot each time, with the events of the later one.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;
};

/// A state machine's current and previous state. Not sent yet.
struct MovementStatePair : MessageRecord<MovementStatePair> {
    MovementStateId Current = MovementStateId::Walk;
    MovementStateId Previous = MovementStateId::Walk;

    static void Exchange(auto& codec, auto& m) { codec(Packed(m.Current), Packed(m.Previous)); }
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
