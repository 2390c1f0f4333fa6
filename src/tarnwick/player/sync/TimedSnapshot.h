#pragma once

#include "engine/data/MessageRecord.h"
#include "tarnwick/core/Engine.h"

/// The building blocks of players' snapshots. A player sends 15 a second; the other clients play them back a
/// little later and interpolate between them.
namespace Vornhelm::Tarnwick::Player {

/// A state at one moment.
struct TimedSnapshot : MessageBase {
    /// Seconds on the sender's clock, PlayerController::SimulationTime.
    float Time = 0;

    void Serialize(MessageWriter& writer) const override { writer.WriteFloat(Time); }
    void Deserialize(MessageReader& reader) override { Time = reader.ReadFloat(); }
};

/// Base of those parts of a snapshot that list their fields once, like a MessageRecord. Each part gets the
/// time of the whole snapshot before it is read, and does not send it again.
template <class Self>
struct SnapshotPart : TimedSnapshot {
    void Serialize(MessageWriter& writer) const override {
        RecordWriter codec(writer);
        Self::Exchange(codec, static_cast<const Self&>(*this));
    }
    void Deserialize(MessageReader& reader) override {
        RecordReader codec(reader);
        Self::Exchange(codec, static_cast<Self&>(*this));
    }
};

/// Inside `Exchange(auto& codec, auto& m)`: whether the codec reads.
template <class Codec>
inline constexpr bool IsReading = std::remove_reference_t<Codec>::IsReading;

/// Interpolates between two snapshots of the same kind.
template <class Snapshot>
class SnapshotInterpolator {
  public:
    using SnapshotRef = std::shared_ptr<Snapshot>;

    virtual ~SnapshotInterpolator() = default;
    /// Returns the state at a.Time + progress · (b.Time − a.Time). The result may be overwritten by the next
    /// call, and may share lists with `b`.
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

/// How playback follows the sender's clock, in seconds.
struct PlaybackClockSettings {
    float MaxDrift = 0.5f;     // above it, the clock jumps
    float DeadBand = 0.06f;    // below it, the clock is not corrected
    float CorrectionRate = 5;  // in between, how much a clock that is behind can gain per second
};

}  // namespace Vornhelm::Tarnwick::Player
