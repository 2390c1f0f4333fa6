#pragma once

#include "tarnwick/core/Messages.h"
#include "tarnwick/player/aim/FloatArrayParameterBuffer.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Aim {

enum class AimInputKind : uint8_t { TargetAngle = 0, DeltaAngle = 1 };

/// How a player turns during one step.
struct AimInput : MessageRecord<AimInput> {
    AimInputKind Kind = AimInputKind::DeltaAngle;  // nothing sends the other kind
    Vector3 TargetAngles;
    Vector2 Delta;  // degrees: x up, y to the right

    static void Exchange(auto& codec, auto& m) { codec(m.Kind, m.TargetAngles, m.Delta); }
};

/// Where a player looks and how he holds his weapon for it. Angles in degrees.
struct AimState : MessageRecord<AimState> {
    // --- What travels ---
    float TranslationBlend = 1;  // 0 to 1: how far the weapon has come from the last one's pose to its own
    float AngleBlend = 1;        // 0 crouched to 1 standing: the height of his eyes
    Vector3 AimAngles;           // (pitch, yaw, 0); a positive pitch looks down
    Vector3 BodyAngles;          // (0, yaw, 0)
    Vector3PairMessage DirectorPose;  // of the weapon, in the frame of the bone Spine2
    float TwistAngle = 0;             // of the spine, about the line of sight

    // --- What stays with the owner: the weapon's poses at the beginning of its way ---
    Vector3PairMessage StandDirectorPose;
    Vector3PairMessage CrouchDirectorPose;

    static void Exchange(auto& codec, auto& m) {
        codec(m.TranslationBlend, m.AngleBlend, m.AimAngles, m.BodyAngles, m.DirectorPose, m.TwistAngle);
    }
    AimState Clone() const { return *this; }
};

/// A player's aim now and at all steps since his last snapshot.
struct AimSnapshot : TimedSnapshot {
    /// Parameters of Samples.
    static constexpr int Pitch = 0;  // AimAngles.x
    static constexpr int Yaw = 1;    // BodyAngles.y

    AimState State;
    /// Who sends puts his own buffer here: writing the snapshot empties it, so that the next one starts anew.
    std::shared_ptr<FloatArrayParameterBuffer> Samples = std::make_shared<FloatArrayParameterBuffer>(2);

    // --- Made from Samples when it is read; all three are equally long ---
    std::vector<float> SampleTimes;
    std::vector<float> PitchSamples;
    std::vector<float> YawSamples;

    void Serialize(MessageWriter& writer) const override;
    void Deserialize(MessageReader& reader) override;
};

/// Plays the pitch and yaw of each step back, and blends the rest.
class AimInterpolator : public SnapshotInterpolator<AimSnapshot> {
  public:
    /// A new snapshot each time.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;

    /// The first of the times that is later than `time`; -1 when none is.
    static int FindSegment(float time, const std::vector<float>& times);
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
