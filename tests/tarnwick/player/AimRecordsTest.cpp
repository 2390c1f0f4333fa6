#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/aim/AimSnapshot.h"
#include "tarnwick/player/aim/AngleMath.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player::Aim;

namespace {

struct Sample {
    float time, pitch, yaw;
};

FloatArrayParameterBuffer MakeBuffer(const std::vector<Sample>& samples) {
    FloatArrayParameterBuffer buffer(2);
    buffer.ClearSamples();
    for (const Sample& sample : samples) {
        buffer.AddSample(sample.time);
        buffer.SetValue(AimSnapshot::Pitch, sample.pitch);
        buffer.SetValue(AimSnapshot::Yaw, sample.yaw);
    }
    return buffer;
}

Bytes Write(const FloatArrayParameterBuffer& buffer) {
    MessageWriter writer;
    buffer.WriteSamples(writer);
    return writer.Written();
}

/// Returns a snapshot as another client receives it.
std::shared_ptr<AimSnapshot> Receive(float time, const std::vector<Sample>& samples) {
    AimSnapshot sent;
    *sent.Samples = MakeBuffer(samples);
    const auto received = std::make_shared<AimSnapshot>();
    received->Time = time;
    const Bytes bytes = WriteMessage(sent);
    MessageReader reader(bytes);
    received->Deserialize(reader);
    return received;
}

class AimRecords : public GameTest {};

}  // namespace

TEST_F(AimRecords, ValuesThatStayTheSameAreSentOnce) {
    const Bytes bytes = Write(MakeBuffer({{1, 10, 5}, {1.1f, 10, 6}, {1.2f, 10, 7}}));
    EXPECT_EQ(bytes.size(), 34u);
    EXPECT_EQ(Bytes(bytes.begin(), bytes.begin() + 5), (Bytes{3, 0, 0, 0, 1}));
    EXPECT_EQ(bytes[9], 0);
    EXPECT_EQ(Write(MakeBuffer({{1, 10, 5}})).size(), 4u + 2 * 5 + 4);
    EXPECT_EQ(Write(MakeBuffer({})), (Bytes{0, 0, 0, 0}));
    EXPECT_EQ(Write(MakeBuffer({{1, 1, 1}, {2, 1.00005f, 1.0002f}})).size(), 4u + 5 + 9 + 8);
}

TEST_F(AimRecords, TheTwentiethSampleDiscardsTheOthers) {
    FloatArrayParameterBuffer buffer(1);
    EXPECT_EQ(buffer.SampleCount(), 1);
    buffer.ClearSamples();
    buffer.SetValue(0, 1);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    for (int i = 1; i <= 19; i++) buffer.AddSample(float(i));
    EXPECT_EQ(buffer.SampleCount(), 19);
    buffer.AddSample(20);
    EXPECT_EQ(buffer.CopyTimes(), std::vector<float>{20});
    EXPECT_THROW(buffer.CopyParameter(1), IndexOutOfRangeError);
}

TEST_F(AimRecords, MoreSamplesThanFitAreRefused) {
    for (const int count : {21, -1, 1 << 30}) {
        MessageWriter writer;
        writer.WriteInt32(count);
        writer.WriteBytes(Bytes(500));
        const Bytes bytes = writer.Written();
        MessageReader reader(bytes);
        EXPECT_THROW(FloatArrayParameterBuffer(2).ReadSamples(reader), OutOfRangeError) << count;
    }
}

TEST_F(AimRecords, EachSnapshotContainsTheSamplesSinceTheLastOne) {
    AimSnapshot snapshot;
    *snapshot.Samples = MakeBuffer({{1, 10, 5}, {2, 11, 6}});
    EXPECT_EQ(WriteMessage(snapshot).size(), 60u + 4 + 9 + 9 + 8);
    EXPECT_EQ(snapshot.Samples->SampleCount(), 0);
}

TEST_F(AimRecords, ValuesThatAreNotFiniteAreRefused) {
    AimSnapshot snapshot;
    snapshot.State.DirectorPose.EulerAngles.y = std::nanf("");
    const Bytes bytes = WriteMessage(snapshot);
    MessageReader reader(bytes);
    EXPECT_THROW(AimSnapshot().Deserialize(reader), OutOfRangeError);
    EXPECT_THROW(Receive(1, {{1, 0, HUGE_VALF}}), OutOfRangeError);
}

TEST_F(AimRecords, AnglesArePlayedBackStepByStep) {
    const auto a = Receive(1, {{0.8f, 0, 340}, {1, 10, 350}});
    const auto b = Receive(2, {{1.2f, 30, 10}, {1.6f, 40, 20}, {2, 0, 90}});
    const struct {
        float progress, pitch, yaw;
    } cases[] = {
        {0.1f, 20, 360},  // from the last sample of `a`, the short way
        {0.4f, 35, 15},  {0.8f, 20, 55}, {1, 0, 90}, {3, 0, 90},
    };
    AimInterpolator interpolator;
    for (const auto& [progress, pitch, yaw] : cases) {
        const auto result = interpolator.Interpolate(a, b, progress);
        EXPECT_NEAR(result->State.AimAngles.x, pitch, 0.01f) << progress;
        EXPECT_NEAR(result->State.BodyAngles.y, yaw, 0.01f) << progress;
    }
    const auto none = Receive(1, {});  // from a modified client
    none->State.BodyAngles.y = 70;
    EXPECT_EQ(interpolator.Interpolate(a, none, 0.5f)->State.BodyAngles.y, 70);
    EXPECT_EQ(interpolator.Interpolate(none, b, 0)->State.BodyAngles.y, 10);
}

TEST_F(AimRecords, AnglesGoTheShortWay) {
    EXPECT_EQ(AngleMath::ShortestDelta(10, 350), 20);
    EXPECT_EQ(AngleMath::ShortestDelta(350, 10), -20);
    EXPECT_EQ(AngleMath::ShortestDelta(180, 0), 0);
    EXPECT_EQ(AngleMath::LerpAngles({350, 0, 0}, {10, 0, 0}, 0.5f).x, 360);
    EXPECT_NEAR(AngleMath::SignedAngle(Vector3::Forward, Vector3::Left, Vector3::Up), 90, 0.01f);
    EXPECT_NEAR(AngleMath::SignedAngle2D({0, 1}, {1, 0}), -90, 0.01f);
}
