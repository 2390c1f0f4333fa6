#include "tarnwick/player/movement/CurvePlayer.h"

#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/movement/CurveRegistry.h"
#include "tarnwick/player/movement/SmoothedValue.h"
#include "tarnwick/player/movement/StateMachine.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player::Movement;

namespace {

class CurvePlayers : public GameTest {
  protected:
    /// Returns a line from one value to another, one second long.
    static CurveParameters Line(int id, float from, float to) {
        return {Curve::Linear(0, from, 1, to), 1, 1, id};
    }
};

enum class Place { Home, Away };

/// A state that records when it is entered and left.
class Stay : public MachineState<Place> {
  public:
    Stay(Place place, std::string& events, const float& now)
        : MachineState(place), _events(events), _now(now) {}
    float Now() const override { return _now; }

  protected:
    void OnEnter() override { _events += Id() == Place::Home ? "+home " : "+away "; }
    void OnExit() override { _events += Id() == Place::Home ? "-home " : "-away "; }

  private:
    std::string& _events;
    const float& _now;
};

class Journey : public StateMachine<Place> {
  public:
    Journey() { Add<Stay>(Place::Home, events, now); }
    std::string events;
    float now = 3;
};

}  // namespace

TEST_F(CurvePlayers, CurvesAreFoundById) {
    CurveRegistry::Register(Line(100, 0, 2));
    CurveRegistry::Register(Line(100, 0, 9));
    CurvePlayer player;
    player.Play(100, 2, 10);
    EXPECT_FLOAT_EQ(player.Evaluate(11), 1) << "a second curve has replaced the first one with its id";
    EXPECT_EQ(player.EndValue(), 2);
    EXPECT_TRUE(Journal::TakeErrors().empty());

    CurveRegistry::Register(Line(-1, 0, 1));
    player.Play(101, 1, 0);
    EXPECT_EQ(Journal::TakeErrors().size(), 2u);
    EXPECT_EQ(player.Evaluate(0.5f), 0) << "an unknown curve has a value";
}

TEST_F(CurvePlayers, ProgressFollowsTheTime) {
    const CurveParameters line = Line(1, 0, 1);
    CurvePlayer player;
    player.StartBlend(0, line, 0, 10);
    EXPECT_EQ(player.Progress(10.5f), 0.5f);
    EXPECT_EQ(player.Progress(13), 1);
    EXPECT_EQ(player.Progress(9), -1);
    EXPECT_FALSE(player.IsFinished(11));
    EXPECT_TRUE(player.IsFinished(11.01f));
    EXPECT_FLOAT_EQ(player.PeekAt(0.25f, 10.5f), 0.25f);
    EXPECT_FLOAT_EQ(player.Evaluate(10.5f), 0.5f);
}

TEST_F(CurvePlayers, BlendsBeginAtTheGivenValue) {
    const CurveParameters flat = Line(1, 0, 0), rising = Line(2, 0, 1);
    CurvePlayer player;
    player.StartBlend(0.2f, flat, 10, 5);
    EXPECT_FLOAT_EQ(player.Evaluate(5), 10);
    EXPECT_NEAR(player.Evaluate(5.1f), 5, 0.001f);
    EXPECT_TRUE(player.IsBlending());
    EXPECT_NEAR(player.Evaluate(5.2f), 0, 0.01f);
    EXPECT_FALSE(player.IsBlending());

    player.StartBlend(5, rising, 1, 5);
    EXPECT_NEAR(player.Evaluate(5.5f), 1, 0.001f) << "the value is not halfway between 1.5 and 0.5";
    EXPECT_EQ(player.Evaluate(6), 1) << "the blend lasts longer than its curve";
    EXPECT_FALSE(player.IsBlending());
}

TEST_F(CurvePlayers, SmoothedValuesFollowAMovingTarget) {
    SmoothedValue<float> value{4};
    value.Advance(0);
    value.Current = 0;
    value.Restart(1);
    value.Advance(1.05f);
    EXPECT_NEAR(value.Current, 2, 0.001f);
    value.Target = 6;
    value.Advance(1.05f);
    EXPECT_NEAR(value.Current, 4, 0.001f) << "the value did not move along with its target";
    value.Advance(1.2f);
    EXPECT_EQ(value.Current, 6);
}

TEST_F(CurvePlayers, StateMachinesKeepTheirStateIfTheNextOneIsUnknown) {
    Journey journey;
    journey.Tick();
    journey.PostStep();
    EXPECT_EQ(journey.Current(), nullptr);

    journey.SetState(Place::Home);
    EXPECT_EQ(journey.events, "");
    journey.ChangeState(Place::Home);
    EXPECT_EQ(journey.events, "-home +home ");
    EXPECT_EQ(journey.Previous(), journey.Current());
    journey.now = 3.5f;
    EXPECT_EQ(journey.Current()->TimeInState(), 0.5f);

    journey.ChangeState(Place::Away);
    EXPECT_EQ(journey.events, "-home +home ") << "the state was left for an unknown one";
    EXPECT_EQ(journey.Current()->Id(), Place::Home);
}
