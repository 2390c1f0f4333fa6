#include "engine/input/Input.h"

#include <gtest/gtest.h>

#include "engine/runtime/Error.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

class InputTest : public testing::Test {
  protected:
    InputTest() { Frame(); }
    void Frame() { world.RunFrame(0.02f); }

    /// Returns the finger's phase in this frame, or nullopt if it is not on the screen.
    std::optional<TouchPhase> PhaseOf(int fingerId) {
        for (const Touch& touch : Input::Touches()) {
            if (touch.fingerId == fingerId) return touch.phase;
        }
        return std::nullopt;
    }

    World world;
};

TEST_F(InputTest, ATapBetweenTwoFramesBeginsAndEndsInSeparateFrames) {
    Input::FeedTouch(3, TouchPhase::Began, {10, 20});
    Input::FeedTouch(3, TouchPhase::Moved, {14, 20});
    Input::FeedTouch(3, TouchPhase::Ended, {15, 20});
    Frame();
    ASSERT_EQ(PhaseOf(3), TouchPhase::Began);
    EXPECT_EQ(Input::Touches()[0].position, Vector2(10, 20));
    Frame();
    ASSERT_EQ(PhaseOf(3), TouchPhase::Ended);
    EXPECT_EQ(Input::Touches()[0].movement, Vector2(5, 0));
    Frame();
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, AFingerThatReturnsImmediatelyStartsANewTouch) {
    Input::FeedTouch(1, TouchPhase::Began, {});
    Frame();
    Input::FeedTouch(1, TouchPhase::Ended, {});
    Input::FeedTouch(1, TouchPhase::Began, {5, 5});
    Frame();
    EXPECT_EQ(PhaseOf(1), TouchPhase::Ended);
    Frame();
    EXPECT_EQ(PhaseOf(1), TouchPhase::Began);
    Frame();
    EXPECT_EQ(PhaseOf(1), TouchPhase::Stationary);
}

TEST_F(InputTest, FingerIdsAreOnlyReusedAfterAFrameWithoutThem) {
    const auto tap = [] {
        const int finger = Input::NewFingerId();
        Input::FeedTouch(finger, TouchPhase::Began, {});
        Input::FeedTouch(finger, TouchPhase::Ended, {});
        return finger;
    };
    EXPECT_EQ(tap(), 0);
    EXPECT_EQ(tap(), 1) << "reused before any frame";
    Frame();
    EXPECT_EQ(tap(), 2) << "reused while the fingers are down";
    Frame();
    EXPECT_EQ(PhaseOf(0), TouchPhase::Ended);
    EXPECT_EQ(tap(), 3) << "reused while the fingers go up";
    Frame();
    EXPECT_EQ(tap(), 0);
}

TEST_F(InputTest, MovementsOfAFingerWithinAFrameAreCombined) {
    Input::FeedTouch(1, TouchPhase::Began, {0, 0});
    Input::FeedTouch(2, TouchPhase::Began, {9, 9});
    Frame();
    Input::FeedTouch(1, TouchPhase::Moved, {2, 0});
    Input::FeedTouch(1, TouchPhase::Moved, {2, 3});
    Frame();
    EXPECT_EQ(Input::Touches()[0].movement, Vector2(2, 3));
    EXPECT_EQ(PhaseOf(1), TouchPhase::Moved);
    EXPECT_EQ(PhaseOf(2), TouchPhase::Stationary);
}

TEST_F(InputTest, AKeyIsPressedHeldAndReleased) {
    Input::Feed(Key::G, true);
    Input::Feed(Key::G, false);
    Frame();
    EXPECT_TRUE(Input::WasPressed(Key::G) && Input::IsHeld(Key::G) && !Input::WasReleased(Key::G));
    Frame();
    EXPECT_TRUE(!Input::WasPressed(Key::G) && !Input::IsHeld(Key::G) && Input::WasReleased(Key::G));
    Frame();
    EXPECT_FALSE(Input::WasReleased(Key::G));
}

TEST_F(InputTest, TypingDoesNotControlTheGame) {
    Input::Feed(Key::V, true);  // push to talk
    Frame();
    Input::SetTextFocus(true);
    EXPECT_TRUE(Input::WasReleased(Key::V)) << "the microphone stays open";
    Input::Feed(Key::V, true);  // key repeat, because it is still down
    Input::Feed(Key::B, true);
    Input::FeedText("b");
    Input::Feed(Key::Escape, true);
    Frame();
    EXPECT_FALSE(Input::IsHeld(Key::V) || Input::IsHeld(Key::B));
    EXPECT_TRUE(Input::WasPressed(Key::Escape));
    ASSERT_EQ(Input::Keystrokes().size(), 4u);
    EXPECT_EQ(Input::Keystrokes()[2].text, "b");

    Input::SetTextFocus(false);
    Input::Feed(Key::B, true);  // key repeat
    Input::FeedText("b");
    Frame();
    EXPECT_FALSE(Input::IsHeld(Key::B)) << "a key that was pressed for the text opens the shop";
    EXPECT_TRUE(Input::Keystrokes().empty());
    Input::Feed(Key::B, false);
    Frame();
    Input::Feed(Key::B, true);
    Frame();
    EXPECT_TRUE(Input::WasPressed(Key::B));
}

TEST_F(InputTest, AClickCountsWhereTheMouseWasAtThatMoment) {
    Input::FeedMouse({30, 40}, {30, 40});
    Input::Feed(MouseButton::Left, true);
    Input::FeedMouse({90, 40}, {60, 0});
    Frame();
    EXPECT_TRUE(Input::WasPressed(MouseButton::Left));
    EXPECT_EQ(Input::MousePosition(), Vector2(30, 40));
    EXPECT_GT(Input::Axis("LookX"), 0);
    Frame();
    EXPECT_EQ(Input::MousePosition(), Vector2(90, 40));
    EXPECT_EQ(Input::Axis("LookX"), 0);
}

TEST_F(InputTest, ButtonsAndAxesHaveNames) {
    Input::Feed(Key::Digit2, true);
    Input::Feed(Key::R, true);
    Input::Feed(Key::A, true);
    Input::Feed(Key::W, true);
    Frame();
    EXPECT_TRUE(Input::WasPressed("Slot2") && Input::WasPressed("Reload") && !Input::WasPressed("Slot1"));
    EXPECT_EQ(Input::Axis("Horizontal"), -1);
    EXPECT_EQ(Input::Axis("Vertical"), 1);
    EXPECT_THROW(Input::IsHeld("Slot6"), ArgumentError);
    EXPECT_THROW(Input::Axis("Sideways"), ArgumentError);
}

}  // namespace
}  // namespace Engine
