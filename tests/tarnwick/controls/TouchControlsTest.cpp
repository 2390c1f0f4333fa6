#include "engine/canvas/Button.h"
#include "engine/scene/Templates.h"
#include "tarnwick/controls/ItemSelectArea.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/controls/TouchController.h"
#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick::Controls {
namespace {

/// The controls of a match, loaded from their scene and operated by touches. Positions are in pixels of a
/// screen of 960 × 540; a canvas unit is half a pixel.
class TouchControlsTest : public UiTest {
  protected:
    TouchControlsTest() {
        world.SetSceneReader(ReadSceneFile);
        touches = LoadTab<PlayerControls>("Controls")->GetComponent<TouchController>();
        touches->SetControlsVisible(true);
        Apply();
    }

    void Apply() { touches->ApplySettings(settings); }
    /// Returns the input of the next frame.
    const Player::PlayerInputSnapshot& Read(float seconds = 1.0f / 60) {
        Frame(1, seconds);
        touches->BuildInput();
        return touches->Input();
    }
    const Player::PlayerInputSnapshot& Read(TouchPhase phase, Vector2 place, int fingerId = 1) {
        Input::FeedTouch(fingerId, phase, place);
        return Read();
    }
    Vector2 PlaceOf(const std::string& path) const { return CenterOf(*FindDescendant(*touches, path)); }

    Settings::ControlsSettings settings;
    Ref<TouchController> touches;
    const Vector2 left{200, 150};  // where the joystick appears under the thumb
};

TEST_F(TouchControlsTest, BothThumbsWorkAtOnceAndKeepTheirControls) {
    const Vector2 shoot = PlaceOf("Safe/ShootButton");
    Read(TouchPhase::Began, left);
    Read(TouchPhase::Moved, left + Vector2(0, 100));
    EXPECT_TRUE(Read(TouchPhase::Began, shoot, 2).Fire);
    const auto& input = Read(TouchPhase::Moved, shoot + Vector2(30, 0), 2);
    EXPECT_TRUE(input.Fire);
    EXPECT_EQ(input.MoveY, 1);
    EXPECT_GT(input.Look.y, 0);
    EXPECT_EQ(input.Look.x, 0);

    // If the moving thumb slides over to the other half, it still moves the player, and neither fires nor
    // aims.
    Read(TouchPhase::Ended, shoot, 2);
    for (int i = 0; i < 60; i++) Read();
    Read(TouchPhase::Moved, shoot);
    EXPECT_GT(input.MoveX, 0.9f);
    EXPECT_FALSE(input.Fire);
    EXPECT_NEAR(input.Look.y, 0, 0.001f);
    EXPECT_EQ(Read(TouchPhase::Ended, shoot).MoveX, 0);
}

/// Without acceleration, the finger's speed does not change how far the view turns.
TEST_F(TouchControlsTest, ASwipeTurnsEquallyFarAtAnyFrameRate) {
    settings.Acceleration = 0;
    Apply();
    struct Case {
        const char* what;
        std::vector<float> frames;  // in seconds, while the finger moves; in the last one it is lifted
    };
    for (const Case& at : {Case{"even frames", std::vector<float>(10, 1 / 60.f)},
                           {"a long one", {0.02f, 0.1f, 0.02f}},
                           {"a quick flick", {1 / 60.f}}}) {
        SCOPED_TRACE(at.what);
        Vector2 place(620, 200);
        Read(TouchPhase::Began, place);
        float turn = 0;
        for (size_t i = 1; i <= at.frames.size(); i++) {
            place.x += 108 / float(at.frames.size());
            Input::FeedTouch(1, i < at.frames.size() ? TouchPhase::Moved : TouchPhase::Ended, place);
            turn += Read(at.frames[i - 1]).Look.y;
        }
        for (int i = 0; i < 60; i++) turn += Read().Look.y;
        EXPECT_NEAR(turn, 36, 0.1f);  // degrees, for a fifth of the screen's height
    }
}

/// A touch screen may report a finger only 60 times per second, even if the display is faster.
TEST_F(TouchControlsTest, AFingerIsAsQuickOnAFastDisplay) {
    for (const int framesBetween : {1, 4}) {
        Vector2 place(560, 200);
        Read(TouchPhase::Began, place);
        float turn = 0;
        for (int i = 0; i < 20 * framesBetween; i++) {
            if (i % framesBetween == 0) Input::FeedTouch(1, TouchPhase::Moved, place += {9, 0});
            turn += Read(1 / 60.f / float(framesBetween)).Look.y;
        }
        Input::FeedTouch(1, TouchPhase::Ended, place);
        for (int i = 0; i < 60; i++) turn += Read().Look.y;
        EXPECT_NEAR(turn, 70.8f, 0.5f) << framesBetween;
    }
}

TEST_F(TouchControlsTest, TheJoysticksValueDependsOnItsType) {
    using enum Settings::JoystickType;
    struct Case {
        Settings::JoystickType type;
        float first, last;       // the thumb's distance to the right of `home`, in radii of the base
        float value, valueBack;  // at `last`, and after the thumb has moved back by one radius
    };
    const Vector2 home = PlaceOf("Safe/Joystick/Base");
    for (const Case& at :
         {Case{FreeTouch, 0, 0.2f, 0, -0.8f}, Case{FreeTouch, 0.5f, 0.81f, 0.31f, -0.69f},
          Case{FreeTouch, 0, 2, 1, 1}, Case{Floating, 0, 2, 1, 0}, Case{Fixed, 0.5f, 0.5f, 0.5f, -0.5f}}) {
        SCOPED_TRACE(Format("{0}: {1} to {2}", int(at.type), at.first, at.last));
        settings.JoystickType = at.type;
        Apply();
        const Vector2 radius(75, 0);
        Read(TouchPhase::Began, home + at.first * radius);
        EXPECT_NEAR(Read(TouchPhase::Moved, home + at.last * radius).MoveX, at.value, 0.001f);
        EXPECT_NEAR(Read(TouchPhase::Moved, home + (at.last - 1) * radius).MoveX, at.valueBack, 0.001f);
        EXPECT_EQ(Read(TouchPhase::Ended, home).MoveX, 0);
    }
    // A fixed joystick appears in its own place, wherever the base was before.
    EXPECT_EQ(PlaceOf("Safe/Joystick/Base"), home);
}

TEST_F(TouchControlsTest, DisablingAControlReleasesItsFinger) {
    const Vector2 shoot = PlaceOf("Safe/ShootButton");
    EXPECT_TRUE(Read(TouchPhase::Began, shoot).Fire);
    settings.ShootButtonEnabled = false;
    Apply();
    EXPECT_FALSE(Read().Fire);
    settings.ShootButtonEnabled = true;
    Apply();
    EXPECT_FALSE(Read().Fire) << "the button fires although no finger has pressed it again";
}

TEST_F(TouchControlsTest, AFingerIdThatWasReusedBetweenReadsIsANewFinger) {
    Read(TouchPhase::Began, left);
    EXPECT_EQ(Read(TouchPhase::Moved, left + Vector2(0, 100)).MoveY, 1);
    Input::FeedTouch(1, TouchPhase::Ended, left);
    Frame(3);
    Input::FeedTouch(1, TouchPhase::Began, {700, 400});  // the same id
    Frame();
    EXPECT_EQ(Read().MoveY, 0);
    EXPECT_GT(Read(TouchPhase::Moved, {700, 420}).Look.x, 0);
}

TEST_F(TouchControlsTest, TwoQuickTapsJumpUnlessTheyFire) {
    const auto countJumps = [&](Vector2 place, float pause) {
        int jumps = 0;
        for (int i = 0; i < 2; i++) {
            jumps += Read(TouchPhase::Began, place).Jump;
            jumps += Read(TouchPhase::Ended, place).Jump;
            jumps += Read(pause).Jump;
        }
        Read(1);
        return jumps;
    };
    EXPECT_EQ(countJumps({700, 400}, 0.1f), 1);
    EXPECT_EQ(countJumps({700, 400}, 0.3f), 0);
    EXPECT_EQ(countJumps(PlaceOf("Safe/ShootButton"), 0.1f), 0);
    settings.DoubleTapJump = false;
    Apply();
    EXPECT_EQ(countJumps({700, 400}, 0.1f), 0);
    EXPECT_EQ(countJumps(PlaceOf("Safe/JumpButton"), 0.1f), 2);
}

TEST_F(TouchControlsTest, SwipingFromTheWeaponSelectsAnotherAndATapReloads) {
    const Vector2 weapon = PlaceOf("Safe/WeaponInfo");
    struct Case {
        Vector2 way;
        int slot;
    };
    for (const Case& at :
         {Case{{0, 50}, 1}, {{50, 10}, 2}, {{5, -50}, 3}, {{-5, -50}, 3}, {{-50, 0}, 4}, {{10, 10}, -1}}) {
        SCOPED_TRACE(Format("{0}, {1}", at.way.x, at.way.y));
        Read(TouchPhase::Began, weapon);
        EXPECT_EQ(Read(TouchPhase::Moved, weapon + at.way).WeaponSlot, -1);
        const auto& input = Read(TouchPhase::Ended, weapon + at.way);
        EXPECT_EQ(input.WeaponSlot, at.slot);
        EXPECT_EQ(input.Reload, at.slot == -1);
        EXPECT_FALSE(Read().Reload);
    }
    // The borders between two sectors still select a weapon.
    EXPECT_TRUE((ItemSelectArea::Sector{2, 45, 135}.Contains(135)));
    EXPECT_TRUE((ItemSelectArea::Sector{3, 135, -135}.Contains(-135)));
}

TEST_F(TouchControlsTest, TheControlsIgnoreAFingerOnAMenuUntilTheMenuCloses) {
    const auto screen = Add<Button>("Screen", {200, 200, 200, 200});
    screen->GetObject()->AddComponent<Image>();
    Read(TouchPhase::Began, {150, 150});
    EXPECT_EQ(Read(TouchPhase::Moved, {150, 250}).MoveY, 0);
    screen->GetObject()->SetActive(false);
    Read();
    Read();
    EXPECT_EQ(Read(TouchPhase::Moved, {150, 350}).MoveY, 1);
}

TEST_F(TouchControlsTest, DialogsLockTheControls) {
    const auto controls = touches->GetComponent<PlayerControls>();
    controls->SetSourceType(InputSourceType::TouchScreen);
    touches->SetControlsVisible(true);  // although there is no character
    const Vector2 shoot = PlaceOf("Safe/ShootButton");
    const auto firesWith = [&](TouchPhase phase) {
        Input::FeedTouch(1, phase, shoot);
        Frame();
        return controls->ReadInput().Fire;
    };
    ASSERT_TRUE(firesWith(TouchPhase::Began));
    const Ref<Dialog> alert = Dialogs::ShowAlert("Attention", "Something else has happened");
    EXPECT_FALSE(firesWith(TouchPhase::Ended));
    EXPECT_FALSE(firesWith(TouchPhase::Began)) << "the player fires behind the dialog";
    firesWith(TouchPhase::Ended);
    alert->Hide();
    EXPECT_TRUE(firesWith(TouchPhase::Began));
}

TEST_F(TouchControlsTest, SwitchingToTheKeyboardHidesTheJoystick) {
    const auto controls = touches->GetComponent<PlayerControls>();
    const auto joystick = FindDescendant(*touches, "Safe/Joystick/Base")->GetObject();
    controls->SetSourceType(InputSourceType::TouchScreen);
    Read(TouchPhase::Began, left);
    EXPECT_TRUE(joystick->IsActive());
    controls->SetSourceType(InputSourceType::Keyboard);
    EXPECT_FALSE(joystick->IsActive());
}

TEST_F(TouchControlsTest, ArrangedButtonsKeepTheirSideWhenThePhoneIsUnfolded) {
    const auto arranged = std::make_shared<Settings::ControlsSettings>();
    arranged->Layout = std::make_shared<Settings::ControlsLayout>();
    arranged->Layout->Buttons = {{"ShootButton", {-800, 0, 170, 1, 1920}}};
    touches->GetComponent<PlayerControls>()->ApplySettings(arranged);
    const Vector2 shoot = PlaceOf("Safe/ShootButton");
    SetScreen(720, 540);
    Frame(2);
    EXPECT_EQ(PlaceOf("Safe/ShootButton"), shoot);
}

TEST_F(TouchControlsTest, OpeningADialogDoesNotReload) {
    const Vector2 weapon = PlaceOf("Safe/WeaponInfo"), shoot = PlaceOf("Safe/ShootButton");
    Read(TouchPhase::Began, weapon);
    EXPECT_TRUE(Read(TouchPhase::Began, shoot, 2).Fire);
    touches->ResetTouches();  // a dialog opens
    Input::FeedTouch(1, TouchPhase::Ended, weapon);
    Frame();
    const auto& input = Read();  // the dialog has closed
    EXPECT_FALSE(input.Reload);
    EXPECT_TRUE(input.Fire) << "the thumb that is still on the button does not fire";
}

TEST_F(TouchControlsTest, UnfoldingThePhoneDoesNotTurnTheView) {
    Read(TouchPhase::Began, {620, 200});
    Read(TouchPhase::Moved, {620, 200});
    SetScreen(720, 540);
    EXPECT_EQ(Read(TouchPhase::Cancelled, {620, 200}).Look.y, 0);
}

TEST_F(TouchControlsTest, TheViewDoesNotKeepTurningAfterARespawn) {
    Read(TouchPhase::Began, {620, 200});
    EXPECT_GT(Read(TouchPhase::Moved, {660, 200}).Look.y, 1);
    touches->GetObject()->SetActive(false);  // the player is shot
    Input::FeedTouch(1, TouchPhase::Ended, {660, 200});
    Frame(60);
    touches->GetObject()->SetActive(true);
    EXPECT_NEAR(Read().Look.y, 0, 0.01f);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Controls
