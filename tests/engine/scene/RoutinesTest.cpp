#include "engine/scene/Clock.h"
#include "engine/scene/WorldFixture.h"

using namespace Engine;

namespace {

std::string events;
std::string TakeEvents() {
    return std::exchange(events, {});
}

class Runner : public Component {
    REFLECTED(Runner, Component)

  public:
    Routine Count(int frames) {
        for (int i = 0; i < frames; i++) {
            events += std::to_string(i);
            co_yield Wait::Frame();
        }
        events += "end";
    }
    Routine Outer(Routine inner) {
        events += "<";
        co_yield inner;
        events += ">";
    }
    Routine Fail() {
        co_yield Wait::Frame();
        throw KeyNotFoundError("x");
    }
    Routine Catch() {
        try {
            co_yield Fail();
        } catch (const KeyNotFoundError&) {
            events += "caught";
        }
        co_yield Fail();
        events += "never";
    }
    Routine After(Wait wait, std::string what) {
        co_yield wait;
        events += what;
        if (Clock::FrameTime() == Clock::PhysicsStepLength) events += "!";
    }
    Routine DestroySelf() {
        Destroy(GetObject());
        GetObject()->SetActive(false);  // ends this routine after the step
        events += "rest";
        co_yield Wait::Frame();
        events += "never";
    }
};
FIELDS(Runner)

class Routines : public WorldTest {
  protected:
    Routines() { events.clear(); }
    Ref<Runner> runner = SceneObject::CreateWith<Runner>("runner");
};

}  // namespace

TEST_F(Routines, RunTheirFirstStepImmediatelyAndThenOnePerFrame) {
    const Routine made = runner->Count(2);
    EXPECT_EQ(TakeEvents(), "");
    const RoutineHandle handle = runner->StartRoutine(made);
    EXPECT_EQ(TakeEvents(), "0");
    Frame();
    EXPECT_EQ(TakeEvents(), "1");
    EXPECT_TRUE(handle);
    Frame(3);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_FALSE(handle);
    handle.Stop();
    RoutineHandle().Stop();
}

TEST_F(Routines, NestedOnesThatEndImmediatelyResumeTheOuterOneInTheNextFrame) {
    runner->StartRoutine(runner->Outer(runner->Count(0)));
    EXPECT_EQ(TakeEvents(), "<end");
    Frame();
    EXPECT_EQ(TakeEvents(), ">");
    runner->StartRoutine(runner->Outer(runner->Count(1)));
    EXPECT_EQ(TakeEvents(), "<0");
    Frame();
    EXPECT_EQ(TakeEvents(), "end>");
}

TEST_F(Routines, WaitForTimeAndPhysics) {
    runner->StartRoutine(runner->After(Wait::Seconds(0), "zero"));
    runner->StartRoutine(runner->After(Wait::Seconds(0.05f), "later"));
    runner->StartRoutine(runner->After(Wait::PhysicsStep(), "step"));
    EXPECT_EQ(TakeEvents(), "");
    Frame(1, 0.01f);
    EXPECT_EQ(TakeEvents(), "zero");
    Frame(1, 0.015f);
    EXPECT_EQ(TakeEvents(), "step!");
    Frame(1, 0.03f);
    EXPECT_EQ(TakeEvents(), "later");
}

// A phone call, for example, causes a very long frame.
TEST_F(Routines, ALongFrameEndsWaitsButItsFrameTimeIsLimited) {
    runner->StartRoutine(runner->After(Wait::Seconds(500), "later"));
    Frame();
    const float before = Clock::Time();
    Frame(1, 600);
    EXPECT_EQ(TakeEvents(), "later");
    EXPECT_FLOAT_EQ(Clock::Time() - before, 600);
    EXPECT_FLOAT_EQ(Clock::UnscaledFrameTime(), 600);
    EXPECT_FLOAT_EQ(Clock::FrameTime(), Clock::MaxFrameTime);
}

TEST_F(Routines, ErrorsAreThrownInTheOuterRoutineAndRecordedIfThereIsNone) {
    runner->StartRoutine(runner->Catch());
    Frame(3);
    EXPECT_EQ(TakeEvents(), "caught");
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(Routines, EndWhenTheirObjectIsDeactivated) {
    runner->StartRoutine(runner->Outer(runner->Count(9)));
    runner->GetObject()->SetActive(false);
    runner->GetObject()->SetActive(true);
    Frame(3);
    EXPECT_EQ(TakeEvents(), "<0");

    runner->GetObject()->SetActive(false);
    EXPECT_FALSE(runner->StartRoutine(runner->Count(1)));
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(Routines, RunOnDisabledComponentsAndMayDestroyTheirOwnObject) {
    runner->SetEnabled(false);
    runner->StartRoutine(runner->DestroySelf());
    EXPECT_EQ(TakeEvents(), "rest");
    Frame(3);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(Routines, DelayedCallsSurviveDeactivationButNotDestruction) {
    runner->CallLater(0.1f, Action<>(runner.Get(), [] { events += "call"; }));
    const auto other = SceneObject::CreateWith<Runner>("other");
    other->CallLater(0.1f, Action<>([] { events += "never"; }));
    Destroy(other->GetObject());
    runner->GetObject()->SetActive(false);
    Frame(1, 0.05f);
    EXPECT_EQ(TakeEvents(), "");
    Frame(3, 0.05f);
    EXPECT_EQ(TakeEvents(), "call");
}

TEST_F(Routines, ADelayedCallThatRepeatsItselfRunsOncePerFrame) {
    int calls = 0;
    const std::function<void()> again = [&] {
        if (++calls < 100) runner->CallLater(0, Action<>(again));
    };
    again();
    Frame();
    EXPECT_EQ(calls, 2);
}
