#include "tarnwick/player/aim/AimSnapshot.h"

#include <numeric>

#include "tarnwick/player/aim/AngleMath.h"

namespace Vornhelm::Tarnwick::Player::Aim {

void AimSnapshot::Serialize(MessageWriter& writer) const {
    State.Serialize(writer);
    Samples->WriteSamples(writer);
    Samples->ClearSamples();
}

namespace {

/// Whether all values are finite, and small enough to calculate with.
bool AreFinite(const std::vector<float>& values) {
    return std::isfinite(std::accumulate(values.begin(), values.end(), 0.f));
}
bool IsFinite(const AimState& state) {
    const Vector3 sum =
        state.AimAngles + state.BodyAngles + state.DirectorPose.Position + state.DirectorPose.EulerAngles;
    return AreFinite({sum.x, sum.y, sum.z, state.TranslationBlend, state.AngleBlend, state.TwistAngle});
}

}  // namespace

void AimSnapshot::Deserialize(MessageReader& reader) {
    State.Deserialize(reader);
    Samples->ReadSamples(reader);
    SampleTimes = Samples->CopyTimes();
    PitchSamples = Samples->CopyParameter(Pitch);
    YawSamples = Samples->CopyParameter(Yaw);
    // An angle that is not finite would stay in the player's bones for good.
    if (!IsFinite(State) || !AreFinite(SampleTimes) || !AreFinite(PitchSamples) || !AreFinite(YawSamples)) {
        throw OutOfRangeError("an aim snapshot contains a value that is not finite");
    }
}

int AimInterpolator::FindSegment(float time, const std::vector<float>& times) {
    const auto found = std::ranges::find_if(times, [=](float sample) { return sample > time; });
    return found == times.end() ? -1 : int(found - times.begin());
}

namespace {

/// Interpolates between the samples before and after a time.
void SetAngles(AimState& state, float time, const AimSnapshot& a, const AimSnapshot& b) {
    const auto set = [&](float pitch, float yaw) {
        state.AimAngles = {pitch, 0, 0};
        state.BodyAngles = {0, yaw, 0};
    };
    const int next = AimInterpolator::FindSegment(time, b.SampleTimes);
    if (next < 0) return set(b.PitchSamples.back(), b.YawSamples.back());

    const size_t after = size_t(next);
    // Before the first sample of `b` comes the last one of `a`.
    const AimSnapshot& source = next > 0 ? b : a;
    if (source.SampleTimes.empty()) return set(b.PitchSamples[after], b.YawSamples[after]);
    const size_t before = next > 0 ? after - 1 : a.SampleTimes.size() - 1;

    const float interval = b.SampleTimes[after] - source.SampleTimes[before];
    const float factor = interval > 0 ? (time - source.SampleTimes[before]) / interval : 1;
    set(LerpAngle(source.PitchSamples[before], b.PitchSamples[after], factor),
        LerpAngle(source.YawSamples[before], b.YawSamples[after], factor));
}

}  // namespace

AimInterpolator::SnapshotRef AimInterpolator::Interpolate(const SnapshotRef& a, const SnapshotRef& b,
                                                          float progress) {
    const auto result = std::make_shared<AimSnapshot>();
    const AimState &from = a->State, &to = b->State;
    AimState& state = result->State;
    state.TranslationBlend = Lerp(from.TranslationBlend, to.TranslationBlend, progress);
    state.AngleBlend = Lerp(from.AngleBlend, to.AngleBlend, progress);
    state.TwistAngle = Lerp(from.TwistAngle, to.TwistAngle, progress);
    state.DirectorPose = AngleMath::LerpPose(from.DirectorPose, to.DirectorPose, progress);

    result->Time = Lerp(a->Time, b->Time, progress);
    if (b->SampleTimes.empty()) {
        // Unmodified clients always send samples.
        state.AimAngles = to.AimAngles;
        state.BodyAngles = to.BodyAngles;
    } else {
        SetAngles(state, result->Time, *a, *b);
    }
    return result;
}

}  // namespace Vornhelm::Tarnwick::Player::Aim
