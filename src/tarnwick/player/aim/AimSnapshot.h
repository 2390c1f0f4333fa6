#pragma once

#include "tarnwick/core/Messages.h"
#include "tarnwick/player/aim/FloatArrayParameterBuffer.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Aim {

enum class AimInputKind : uint8_t { TargetAngle = 0, DeltaAngle = 1 };

/// How a player turns during one step.
struct AimInput : MessageRecord<AimInput> {
    AimInputKind Kind = AimInputKind::DeltaAngle;  // the only kind in use
    Vector3 TargetAngles;
    Vector2 Delta;  // degrees: x up, y to the right

    static void Exchange(auto& codec, auto& m) { codec(m.Kind, m.TargetAngles, m.Delta); }
};

/// Where a player looks, and how the weapon is held for it. Angles in degrees.
struct AimState : MessageRecord<AimState> {
    // --- Sent to other clients ---
    float TranslationBlend = 1;       // 0 to 1: progress from the last weapon's pose to the new one's
    float AngleBlend = 1;             // the height of the eyes: 0 crouched to 1 standing
    Vector3 AimAngles;                // x is the pitch: positive when looking down
    Vector3 BodyAngles;               // (0, yaw, 0)
    Vector3PairMessage DirectorPose;  // of the weapon, in the frame of the bone Spine2
    float TwistAngle = 0;             // of the spine, about the line of sight

    // --- Not sent: the weapon's poses at the start of the blend ---
    Vector3PairMessage StandDirectorPose;
    Vector3PairMessage CrouchDirectorPose;

    static void Exchange(auto& codec, auto& m) {
        codec(m.TranslationBlend, m.AngleBlend, m.AimAngles, m.BodyAngles, m.DirectorPose, m.TwistAngle);
    }
    AimState Clone() const { return *this; }
};

/// A player's aim now and at all steps since the last snapshot.
struct AimSnapshot : TimedSnapshot {
    /// Indexes of the parameters in Samples.
    static constexpr int Pitch = 0;  // AimAngles.x
    static constexpr int Yaw = 1;    // BodyAngles.y

    AimState State;
    /// The sender fills this buffer. Writing the snapshot empties it, so that the next one starts afresh.
    std::shared_ptr<FloatArrayParameterBuffer> Samples = std::make_shared<FloatArrayParameterBuffer>(2);

    // --- Filled from Samples when the snapshot is read; all three are equally long ---
    std::vector<float> SampleTimes;
    std::vector<float> PitchSamples;
    std::vector<float> YawSamples;

    void Serialize(MessageWriter& writer) const override;
    void Deserialize(MessageReader& reader) override;
};

/// Replays the pitch and yaw of each step, and interpolates the rest.
class AimInterpolator : public SnapshotInterpolator<AimSnapshot> {
  public:
    /// Returns a new snapshot each time.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;

    /// Returns the index of the first time that is later than `time`, or -1 if there is none.
    static int FindSegment(float time, const std::vector<float>& times);
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
