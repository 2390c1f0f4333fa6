#include "UiFixture.h"
#include "engine/text/Localization.h"
#include "tarnwick/core/CoroutineAsyncBridge.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/BaseDialog.h"
#include "tarnwick/ui/Dialogs.h"

namespace Vornhelm::Tarnwick {
namespace {

class DialogTest : public UiTest {
  protected:
    static std::vector<Ref<Button>> ButtonsOf(const Ref<Dialog>& dialog) {
        return dialog->GetObject()->FindAllInDescendants<Button>();
    }
    static std::string TextOf(const Ref<Button>& button) {
        return button->GetObject()->FindInDescendants<Label>()->Text();
    }
    static Ref<RectTransform> PanelOf(const Ref<Dialog>& dialog) {
        return dialog->GetTransform()->Child(0)->AsRectangle();
    }
};

TEST_F(DialogTest, ReportsWhichButtonWasPressed) {
    const auto once = std::make_shared<DialogButton>("Once"), never = std::make_shared<DialogButton>("Never");
    const Ref<Dialog> dialog = Dialogs::Create("Sell", "All of it?", {once, never, Dialogs::CancelButton()});
    EXPECT_FALSE(dialog->IsShown());
    DialogButtonRef pressed;
    dialog->ShowWithResult([&](const DialogButtonRef& button) { pressed = button; });
    Frame();
    Tap(CenterOf(*ButtonsOf(dialog)[1]));
    EXPECT_EQ(TakeClicks(), 1);
    EXPECT_EQ(pressed, never);
    Frame(2);
    EXPECT_TRUE(OpenDialogs().empty());
    EXPECT_EQ(dialog->PressedButton(), never);  // it can still be read
    EXPECT_THROW(Dialogs::Create()->ShowWithResult(nullptr), ArgumentNullError);
}

TEST_F(DialogTest, TheBackKeyCancelsOnlyTheFrontDialog) {
    const Ref<Dialog> behind = Dialogs::CreateConfirm("Leave", "Sure?");
    const Ref<Dialog> front = Dialogs::CreateConfirm("Leave", "Really?");
    behind->Show();
    front->Show();
    Frame(2);
    for (bool isDown : {true, false}) {
        Input::Feed(Key::Escape, isDown);
        Frame();
    }
    EXPECT_EQ(front->PressedButton(), Dialogs::CancelButton());
    EXPECT_EQ(behind->PressedButton(), nullptr);
}

TEST_F(DialogTest, CanBeAwaited) {
    const Ref<Dialog> dialog = Dialogs::CreateConfirm("Leave", "Really?");
    const Task<bool> answer = [](Ref<Dialog> question) -> Task<bool> {
        co_await question->WaitForButton();
        co_return question->PressedButton() == Dialogs::OkButton();
    }(dialog);
    EXPECT_TRUE(dialog->IsShown());
    Frame();
    Tap(CenterOf(*ButtonsOf(dialog)[0]));
    Frame(3);
    ASSERT_TRUE(answer.IsCompleted());
    EXPECT_TRUE(answer.GetResult());
}

TEST_F(DialogTest, WaitingEndsIfTheDialogIsDestroyedUnanswered) {
    const Ref<Dialog> dialog = Dialogs::CreateConfirm("Leave", "Really?");
    const Task<bool> answer = [](Ref<Dialog> question) -> Task<bool> {
        co_await question->WaitForButton();
        co_return question->PressedButton() == Dialogs::OkButton();
    }(dialog);
    scenes["Next"] = [] {};
    Scene::Load("Next");
    Frame(3);
    ASSERT_TRUE(answer.IsCompleted());
    EXPECT_FALSE(answer.GetResult());
}

TEST_F(DialogTest, ClosesEvenIfItsActionFails) {
    const Ref<Dialog> alert = Dialogs::ShowAlert("Oh", "no", [] { throw Error("broken"); });
    Frame();
    Tap(CenterOf(*ButtonsOf(alert)[0]));
    Frame(2);
    EXPECT_TRUE(OpenDialogs().empty());
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(DialogTest, GetsWiderWithTheThirdButton) {
    const Ref<Dialog> dialog = Dialogs::Create();
    const Ref<SceneObject> progress =
        dialog->GetObject()->GetTransform()->Child(0)->FindChild("Progress")->GetObject();
    EXPECT_TRUE(progress->IsActiveSelf());
    const float width = PanelOf(dialog)->Width();
    dialog->AddButtons({Dialogs::OkButton(), Dialogs::CancelButton()});
    EXPECT_FALSE(progress->IsActiveSelf());
    EXPECT_EQ(PanelOf(dialog)->Width(), width);
    dialog->AddButton(Dialogs::OkButton());
    EXPECT_EQ(PanelOf(dialog)->Width(), width + 400);
}

TEST_F(DialogTest, ALongTextLeavesItsButtonsWithinReach) {
    std::string text;
    for (int i = 0; i < 500; i++) text += "words and ";
    const Ref<Dialog> dialog = Dialogs::ShowAlert("Long", text);
    Frame(2);
    EXPECT_GT(ButtonsOf(dialog)[0]->GetTransform()->AsRectangle()->ScreenRect().Min().y, 0);
    Tap(CenterOf(*ButtonsOf(dialog)[0]));
    EXPECT_TRUE(dialog->PressedButton());
}

TEST_F(DialogTest, UsesTheCurrentLanguage) {
    Localization::SetLanguage("Spanish");
    const Ref<Dialog> dialog = Dialogs::CreateConfirm("", "");
    dialog->Show();
    EXPECT_EQ(TextOf(ButtonsOf(dialog)[0]) + TextOf(ButtonsOf(dialog)[1]), "AceptarCancelar");
}

TEST_F(DialogTest, AnAlertRunsItsActionAndNeedsItsTexts) {
    int runs = 0;
    const Ref<Dialog> alert = Dialogs::ShowAlert("Oh", "no", [&] { runs++; });
    Frame();
    Tap(CenterOf(*ButtonsOf(alert)[0]));
    EXPECT_EQ(runs, 1);
    EXPECT_THROW(Dialogs::ShowAlert(std::nullopt, "no"), ArgumentNullError);
    EXPECT_THROW(Dialogs::ShowAlert("Oh", std::nullopt), ArgumentNullError);
    EXPECT_THROW(DialogButton{std::nullopt}, ArgumentNullError);
}

TEST_F(DialogTest, DialogsEndWithTheirSceneAndCanBeShownInTheNext) {
    Dialogs::ShowMessage("Wait", "…");
    EXPECT_EQ(OpenDialogs().size(), 1u);
    scenes["Next"] = [] {};
    Scene::Load("Next");
    Frame();
    EXPECT_TRUE(OpenDialogs().empty());
    Dialogs::ShowMessage("Wait", "…");
    EXPECT_EQ(OpenDialogs().size(), 1u);
}

class HandMade : public BaseDialog {
    REFLECTED(HandMade, BaseDialog)
};
FIELDS(HandMade)

TEST_F(DialogTest, ADialogWithItsOwnLayoutComesToTheFrontAndCloses) {
    const auto box = AddRectangle("Box", {0, 0, 100, 100});
    const Ref<SceneObject> object = AddRectangle("Dialog", {0, 0, 100, 100}, box)->GetObject();
    object->SetActive(false);
    AddRectangle("Other", {0, 0, 1, 1});
    const auto close = Add<CloseButton>("Close", {0, 0, 50, 50}, object->GetTransform()->AsRectangle());
    const auto dialog = object->AddComponent<HandMade>();
    SetField(dialog, "_closeButton", close);
    dialog->Show();
    EXPECT_EQ(dialog->GetTransform()->Parent(), root);
    EXPECT_EQ(dialog->GetTransform()->SiblingIndex(), 2);
    close->Action()();
    EXPECT_FALSE(dialog->IsShown());
}

// --- Wait dialogs ---

TEST_F(DialogTest, AWaitDialogStaysUntilTheTaskHasEnded) {
    const TaskSource<int> work;
    const Task<int> result = AsyncDialogs::RunWithWaitDialog(work.GetTask());
    const Task<int> other = AsyncDialogs::ShowWaitDialogWhile(work.GetTask());
    ASSERT_EQ(OpenDialogs().size(), 2u);
    EXPECT_EQ(OpenDialogs()[0]->Title(), "One moment");
    Frame(3);
    EXPECT_EQ(OpenDialogs().size(), 2u);
    work.TrySetResult(5);
    Frame(3);
    EXPECT_TRUE(OpenDialogs().empty());
    EXPECT_EQ(result.GetResult() + other.GetResult(), 10);
}

TEST_F(DialogTest, AFailureIsReportedOnceAndTheWaitDialogCloses) {
    const TaskSource<int> work;
    const Task<int> result = AsyncDialogs::RunWithWaitDialog(work.GetTask());
    work.TrySetCancelled();
    Frame(3);
    ASSERT_EQ(OpenDialogs().size(), 1u);
    EXPECT_EQ(ButtonsOf(OpenDialogs()[0]).size(), 1u);
    EXPECT_EQ(result.GetResult(), 0);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);

    const Task<> passedOn = AsyncDialogs::ShowWhile(Add<View>("View", {0, 0, 1, 1}),
                                                    Task<>::FromError(InvalidCastError("x").ToPointer()));
    EXPECT_THROW(passedOn.Wait(), InvalidCastError);
}

TEST_F(DialogTest, ATaskMayOutliveTheScene) {
    const TaskSource<> work, failing;
    const Task<> waiting = AsyncDialogs::RunWithWaitDialog(AnyTask(work.GetTask()));
    const Task<> inVain = AsyncDialogs::RunWithWaitDialog(AnyTask(failing.GetTask()));
    scenes["Next"] = [] {};
    Scene::Load("Next");
    Frame();
    work.TrySetResult();
    failing.TrySetCancelled();
    Frame(3);
    EXPECT_TRUE(waiting.IsCompleted() && inVain.IsCompleted());
    EXPECT_FALSE(waiting.IsFaulted() || inVain.IsFaulted());
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    EXPECT_TRUE(OpenDialogs().empty()) << "a dialog covers the match that has begun";
}

TEST_F(DialogTest, FrameRoutinesCanBeAwaited) {
    const Task<> waiting = AsyncDialogs::RunCoroutineWithWaitDialog([]() -> Routine {
        co_yield AsyncDialogs::WaitOneFrame();
        throw Error("broken");
    }());
    EXPECT_EQ(OpenDialogs().size(), 1u);
    Frame(4);
    EXPECT_TRUE(waiting.IsCompleted());
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
