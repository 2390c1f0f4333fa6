#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/animation/AnimationSnapshot.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/sync/ObjectPlayer.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using Animation::AnimationSnapshot;
using Animation::AnimatorLayerState;
using Movement::MovementSnapshot;
using Movement::MovementStateId;

namespace {

class TimeInterpolator : public SnapshotInterpolator<TimedSnapshot> {
  public:
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override {
        const auto result = std::make_shared<TimedSnapshot>();
        result->Time = Lerp(a->Time, b->Time, progress);
        return result;
    }
};

/// Records which time of the sender's clock it shows.
class TimePlayer : public Networking::ObjectPlayer<TimedSnapshot> {
    REFLECTED(TimePlayer, Component)

  public:
    float shown = 0;
    std::vector<float> passed;  // skipped without being shown

  protected:
    SnapshotInterpolator<TimedSnapshot>& GetInterpolator() override { return _interpolator; }
    void SetSnapshot(const SnapshotRef& snapshot) override { shown = snapshot->Time; }
    void OnSnapshotSkipped(const SnapshotRef& snapshot) override { passed.push_back(snapshot->Time); }

  private:
    TimeInterpolator _interpolator;
};
FIELDS(TimePlayer)

class Playback : public GameTest {
  protected:
    void Receive(float time) {
        const auto snapshot = std::make_shared<TimedSnapshot>();
        snapshot->Time = time;
        player->AddSnapshot(snapshot);
    }
    /// Runs frames of 0.02 s, each with a snapshot from a clock that is `ahead` seconds ahead.
    void Run(int frames, float ahead) {
        for (int i = 0; i < frames; i++) {
            Receive(Clock::Time() + ahead);
            Frame(1, 0.02f);
        }
    }
    /// Returns how far the player lags behind a sender whose clock is `ahead` seconds ahead.
    float Lag(float ahead) const { return Clock::Time() + ahead - player->shown; }

    const Ref<TimePlayer> player = SceneObject::CreateWith<TimePlayer>("Player");
};

template <class Snapshot>
std::shared_ptr<Snapshot> MakeAt(float time) {
    const auto snapshot = std::make_shared<Snapshot>();
    snapshot->Time = time;
    return snapshot;
}

std::shared_ptr<AnimationSnapshot> MakeAnimation(float time, int state, float start, float place) {
    const auto snapshot = MakeAt<AnimationSnapshot>(time);
    AnimatorLayerState layer;
    layer.Time = time;
    layer.StateHash = state;
    layer.StateStartTime = start;
    layer.NormalizedTime = place;
    layer.NormalizedRate = 0.5f;
    snapshot->State.Layers = {layer};
    return snapshot;
}

}  // namespace

TEST_F(Playback, PlaybackInterpolatesBetweenSnapshots) {
    EXPECT_FALSE(player->Play(5)) << "something was shown before anything had arrived";
    Receive(10);
    EXPECT_FALSE(player->Play(10.05f));
    Receive(10.2f);
    EXPECT_TRUE(player->Play(10.2f));
    EXPECT_NEAR(player->shown, 10.1f, 0.001f);
    EXPECT_TRUE(player->Play(15));
    EXPECT_FLOAT_EQ(player->shown, 10.2f) << "the movement was extrapolated";

    for (int i = 0; i < 100; i++) Receive(11 + float(i));
    EXPECT_FALSE(player->Play(11)) << "the oldest snapshots were kept";
    Receive(3);
    EXPECT_TRUE(player->Play(3.2f)) << "nothing is shown after a restart of the sender's clock";
}

TEST_F(Playback, PlaybackIsSmoothInAGameThatWasLeftOpenForWeeks) {
    Frame(1, 30 * 24 * 3600);
    for (int i = 0; i < 200; i++) {
        if (i % 5 == 0) Receive(0.02f * float(i));
        const float before = player->shown;
        Frame(1, 0.02f);
        if (i > 50) EXPECT_NEAR(player->shown - before, 0.02f, 0.005f);
    }
}

TEST_F(Playback, SkippedSnapshotsArePassedOnOnce) {
    for (const float time : {10.f, 10.1f, 10.2f, 10.3f, 10.4f, 11.f, 11.1f, 11.8f}) Receive(time);
    player->Play(10.15f);
    EXPECT_TRUE(player->passed.empty());
    player->Play(10.45f);  // after a long frame
    player->Play(10.46f);
    player->Play(10.55f);
    EXPECT_EQ(player->passed, (std::vector{10.2f, 10.3f}));
    player->Play(13);
    EXPECT_EQ(player->passed.size(), 2u) << "snapshots that are too old were passed on";
}

TEST_F(Playback, PlaybackFollowsTheSendersClock) {
    Run(20, 100);
    for (int i = 0; i < 5; i++) player->Refresh();  // it comes into view again and again
    Run(1, 100);
    EXPECT_NEAR(Lag(100), 0.1f, 0.03f);
    // A small lag stays, a larger one shrinks by up to 5 s per second, a very large one at once.
    Run(10, 100.05f);
    EXPECT_NEAR(Lag(100.05f), 0.15f, 0.03f);
    Run(1, 100.35f);
    EXPECT_NEAR(Lag(100.35f), 0.35f, 0.03f);
    Run(10, 100.35f);
    EXPECT_NEAR(Lag(100.35f), 0.16f, 0.03f);
    Run(1, 102);
    EXPECT_NEAR(Lag(102), 0.1f, 0.03f);
}

TEST_F(Playback, PlaybackIsSmoothEvenIfSnapshotsAreLost) {
    for (int i = 0; i < 600; i++) {
        if (i % 4 == 0 && i / 4 % 12 != 0)
            Receive(Clock::Time() + 100);  // 15 a second, every twelfth is lost
        const float before = player->shown;
        Frame();
        if (i < 180) continue;  // until the delay suits the network
        const float speed = (player->shown - before) * 60;
        ASSERT_TRUE(speed > 0.8f && speed < 1.2f) << speed << " in frame " << i;
    }
}

TEST_F(Playback, PlaybackNeverRunsBackwards) {
    Run(50, 100);
    Frame(11, 0.02f);
    for (int i = 0; i < 50; i++) {
        const float before = player->shown;
        Run(1, 99.8f);  // from now on, all snapshots take longer
        ASSERT_GE(player->shown, before) << "in frame " << i;
    }
    EXPECT_NEAR(Lag(99.8f), 0.1f, 0.1f);
}

TEST_F(Playback, MovementStatesChangeWhenTheOwnerChangedThem) {
    const auto a = MakeAt<MovementSnapshot>(1), b = MakeAt<MovementSnapshot>(2);
    a->ModelEuler.y = 350;
    b->ModelEuler.y = 10;
    b->State = MovementStateId::Jump;
    b->StateTime = 1.7f;
    Movement::MovementInterpolator interpolator;
    EXPECT_EQ(interpolator.Interpolate(a, b, 0.6f)->State, MovementStateId::Walk);
    const auto later = interpolator.Interpolate(a, b, 0.8f);
    EXPECT_EQ(later->State, MovementStateId::Jump);
    EXPECT_EQ(later->StateTime, 1.7f);
    EXPECT_NEAR(later->ModelEuler.y, 366, 0.01f);
    EXPECT_EQ(later->Events, b->Events) << "the events were copied, and would be replayed again";
}

TEST_F(Playback, AnimatorStatesAdvanceBetweenSnapshots) {
    Animation::BodyAnimationInterpolator interpolator;
    const auto blend = [&](const auto& a, const auto& b, float progress) {
        return interpolator.Interpolate(a, b, progress)->State.Layers.at(0);
    };
    const auto a = MakeAnimation(1, 7, 0, 0.9f);
    EXPECT_NEAR(blend(a, MakeAnimation(1.4f, 7, 0, 0.1f), 0.5f).NormalizedTime, 1, 0.001f)
        << "the state ran backwards when it looped";

    const auto b = MakeAnimation(2, 8, 1.6f, 0.2f);
    const AnimatorLayerState before = blend(a, b, 0.5f), after = blend(a, b, 0.8f);
    EXPECT_EQ(before.StateHash, 7);
    EXPECT_NEAR(before.NormalizedTime, 0.9f + 0.25f, 0.001f);
    EXPECT_EQ(after.StateHash, 8);
    EXPECT_NEAR(after.NormalizedTime, 0.2f - 0.1f, 0.001f);

    a->State.Layers[0].InTransition = true;
    a->State.Layers[0].TransitionDuration = 1.2f;
    const auto same = MakeAnimation(2, 7, 0, 0.95f);
    EXPECT_TRUE(blend(a, same, 0.1f).InTransition);
    EXPECT_FALSE(blend(a, same, 0.3f).InTransition);

    same->State.Layers.resize(2);  // of another animator
    EXPECT_EQ(interpolator.Interpolate(a, same, 0.5f)->State.Layers.size(), 2u);
}
