#pragma once

#include "engine/data/MessageRecord.h"
#include "tarnwick/core/Engine.h"

/// What all snapshots of players are made of. A player tells of himself 15 times a second; the others play it
/// back a little later and blend between two snapshots.
namespace Vornhelm::Tarnwick::Player {

/// A state at one moment.
struct TimedSnapshot : MessageBase {
    /// Seconds on the sender's clock, PlayerController::SimulationTime.
    float Time = 0;

    void Serialize(MessageWriter& writer) const override { writer.WriteFloat(Time); }
    void Deserialize(MessageReader& reader) override { Time = reader.ReadFloat(); }
};

/// Base of the parts of a snapshot, which list their fields once, as a MessageRecord does. The time of the
/// whole is given to each part before it is read; a part does not send it again.
template <class Self>
struct SnapshotPart : TimedSnapshot {
    void Serialize(MessageWriter& writer) const override {
        FieldWriter codec(writer);
        Self::Exchange(codec, static_cast<const Self&>(*this));
    }
    void Deserialize(MessageReader& reader) override {
        FieldReader codec(reader);
        Self::Exchange(codec, static_cast<Self&>(*this));
    }
};

/// Inside an `Exchange(auto& codec, auto& m)`, whether it reads.
template <class Codec>
inline constexpr bool IsReading = std::remove_reference_t<Codec>::IsReading;

/// Blends two snapshots of one kind.
template <class Snapshot>
class SnapshotInterpolator {
  public:
    using SnapshotRef = std::shared_ptr<Snapshot>;

    virtual ~SnapshotInterpolator() = default;
    /// The state at a.Time + progress · (b.Time − a.Time). The result may be overwritten by the next call,
    /// and may share lists with `b`.
    virtual SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) = 0;
};

/// Something that happened between two snapshots.
template <class Payload>
struct TimedEventMessage : MessageRecord<TimedEventMessage<Payload>> {
    uint8_t Kind = 0;
    float Time = 0;  // on the sender's clock
    Payload Data;

    static void Exchange(auto& codec, auto& m) { codec(m.Kind, m.Time, m.Data); }
};

/// How playback keeps step with the sender's clock, in seconds.
struct PlaybackClockSettings {
    float MaxDrift = 0.5f;     // beyond it the clock jumps
    float DeadBand = 0.06f;    // within it the clock just runs
    float CorrectionRate = 5;  // between them, so much is made up in a second
};

}  // namespace Vornhelm::Tarnwick::Player
