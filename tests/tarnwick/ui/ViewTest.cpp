#include "UiFixture.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/ui/ButtonEx.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TimedView.h"

namespace Vornhelm::Tarnwick {
namespace {

using ViewTest = UiTest;

TEST_F(ViewTest, ReportsOnlyRealChanges) {
    const auto view = Add<View>("View", {0, 0, 100, 100});
    std::string story;
    const Action<bool> handler([&](bool shown) { story += shown ? "shown " : "hidden "; });
    view->AddVisibilityChangedHandler(handler);
    view->Show();
    view->Hide();
    view->Hide();
    view->GetTransform()->Parent()->GetObject()->SetActive(false);
    view->SetShown(true);
    EXPECT_TRUE(view->IsShown());  // although nobody can see it
    view->RemoveVisibilityChangedHandler(handler);
    view->Hide();
    EXPECT_EQ(story, "hidden shown ");
}

TEST_F(ViewTest, ATimedViewHidesItselfEvenIfItWasDeactivatedInBetween) {
    const auto view = Add<TimedView>("Note", {0, 0, 100, 100});
    const Ref<SceneObject> above = view->GetTransform()->Parent()->GetObject();
    view->Show();
    Frame(20, 0.1f);
    view->Show();
    Frame(20, 0.1f);
    EXPECT_TRUE(view->IsShown()) << "the time did not start again";
    above->SetActive(false);
    Frame(20, 0.1f);
    above->SetActive(true);
    Frame();
    EXPECT_FALSE(view->IsShown());
}

TEST_F(ViewTest, ACloseButtonReactsToTapsAndTheEscapeKey) {
    const auto button = Add<Image>("Close", {0, 0, 100, 100})->GetObject()->AddComponent<CloseButton>();
    Tap({20, 20});
    EXPECT_EQ(TakeClicks(), 1);
    int closed = 0;
    button->SetAction([&] { closed++; });
    Tap({20, 20});
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(TakeClicks(), 1);

    Input::Feed(Key::Escape, true);
    Frame();
    EXPECT_EQ(closed, 1);
    Input::Feed(Key::Escape, false);
    Frame(2);
    EXPECT_EQ(closed, 2);
    EXPECT_EQ(TakeClicks(), 0);
}

TEST_F(ViewTest, TheEscapeKeyClosesOnlyWhatIsOnTop) {
    std::string closed;
    // The buttons are created in the order A, B, C. On the screen, B is at the back, then A, then C.
    const auto add = [&](const char* name) {
        const auto button = Add<Image>(name, {0, 0, 100, 100})->GetObject()->AddComponent<CloseButton>();
        button->SetAction([&closed, button] {
            closed += button->Name();
            button->Hide();
        });
        return button;
    };
    add("A");
    add("B")->GetTransform()->SetAsFirstSibling();
    add("C");
    Add<TextInput>("Name", {200, 0, 100, 100})->Focus();
    for (const char* const expected : {"", "C", "CA", "CAB"}) {  // the first press ends the editing
        Input::Feed(Key::Escape, true);
        Frame();
        Input::Feed(Key::Escape, false);
        Frame(2);
        EXPECT_EQ(closed, expected);
    }
}

TEST_F(ViewTest, AButtonTintsItsLabelAndClicks) {
    const auto image = Add<Image>("Button", {0, 0, 100, 100});
    const auto label = Add<Label>("Label", {0, 0, 50, 50}, &RectangleOf(*image));
    const auto button = image->GetObject()->AddComponent<ButtonEx>();
    image->GetObject()->AddComponent<ButtonClickPlay>();
    StateColors colors;
    colors.disabled = {0.5f, 0.5f, 0.5f, 0.5f};
    colors.fadeDuration = 0;
    button->SetColors(colors);
    button->SetInteractable(false);
    EXPECT_EQ(label->Tint(), colors.disabled);
    button->SetTransition(TouchTransition::None);
    button->SetInteractable(true);
    EXPECT_EQ(label->Tint(), colors.disabled);
    Tap({20, 20});
    EXPECT_EQ(TakeClicks(), 1);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
