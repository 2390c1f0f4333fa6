#include "engine/canvas/TextInput.h"

#include "CanvasFixture.h"

namespace Engine {
namespace {

class TextInputTest : public CanvasTest {
  protected:
    TextInputTest() {
        input = Add<TextInput>("Input", {0, 0, 400, 100});
        input->GetObject()->AddComponent<Image>();
        input->Submitted().Add([this](const std::string& text) { events += "submit " + text + ";"; });
        input->EndedEditing().Add([this](const std::string& text) { events += "end " + text + ";"; });
    }
    ~TextInputTest() override { input->EndedEditing().Clear(); }
    void Type(const std::string& text) {
        Input::FeedText(text);
        Frame();
    }
    void Type(Key key) {
        Input::Feed(key, true);
        Input::Feed(key, false);
        Frame(2);
    }

    Ref<TextInput> input;
    std::string events;
};

TEST_F(TextInputTest, EnterSubmitsWhatWasTyped) {
    Type("lost");
    Tap({50, 25});
    EXPECT_TRUE(input->IsFocused() && Input::HasTextFocus());
    Type("Jürgn");
    Type(Key::Left);
    Type("e");
    Type(Key::Enter);
    EXPECT_EQ(events, "submit Jürgen;end Jürgen;");
    EXPECT_FALSE(input->IsFocused() || Input::HasTextFocus());
}

TEST_F(TextInputTest, KeysEditWholeCharacters) {
    input->SetText("aüb");
    input->Focus();
    Type(Key::Left);
    Type(Key::Backspace);
    EXPECT_EQ(input->Text(), "ab");
    Type(Key::Home);
    Type(Key::Delete);
    Type(Key::Delete);
    Type(Key::Delete);
    EXPECT_EQ(input->Text(), "");
    Type("two\nli\xC2\x92nes❤\uFE0F");  // U+0092 is from badly encoded pages, U+FE0F from emoji keyboards
    EXPECT_EQ(input->Text(), "twolines❤");
}

TEST_F(TextInputTest, HebrewContinuesToTheLeft) {
    SetField(input, "_label", Add<Label>("Line", {0, 0, 400, 100}, &RectangleOf(*input)));
    input->SetText("אב");
    Tap({190, 25});
    Type("ג");
    Type(Key::Right);
    Type("ד");
    EXPECT_EQ(input->Text(), "אבדג");
}

TEST_F(TextInputTest, PressingElsewhereOrDeactivatingItEndsTheEditing) {
    EXPECT_EQ(TextInput::FocusedScreenRect(), Rect());
    input->Focus();
    EXPECT_TRUE(TextInput::FocusedScreenRect().Contains({50, 25}));
    Type("a");
    Press({700, 500});
    EXPECT_EQ(events, "end a;");
    input->Focus();
    Type("b");
    input->GetObject()->SetActive(false);
    EXPECT_EQ(events, "end a;end ab;");
    EXPECT_FALSE(Input::HasTextFocus());
}

TEST_F(TextInputTest, TabMovesToTheNextReachableInput) {
    const auto add = [this](const char* name, const Rect& place) {
        const Ref<TextInput> field = Add<TextInput>(name, place);
        field->GetObject()->AddComponent<Image>();
        return field;
    };
    const Ref<TextInput> covered = add("Covered", {0, 200, 400, 100});
    const Ref<TextInput> password = add("Password", {0, 400, 400, 100});
    Add<Image>("Cover", {0, 200, 400, 100});
    input->Focus();
    Input::FeedText("Ann");  // all in one frame, as on a slow machine
    Input::Feed(Key::Tab, true);
    Input::Feed(Key::Tab, false);
    Input::FeedText("secret");
    Frame(2);
    EXPECT_EQ(input->Text() + " " + password->Text() + covered->Text(), "Ann secret");
    Type(Key::Tab);
    EXPECT_TRUE(input->IsFocused());
}

TEST_F(TextInputTest, EscapeRestoresTheOldText) {
    input->SetText("old");
    input->Focus();
    Type("er");
    TextInput::Compose("に");
    Type(Key::Escape);
    EXPECT_EQ(events, "end old;");
}

TEST_F(TextInputTest, ComposedTextIsShownAndNotLost) {
    const auto label = Add<Label>("Label", {0, 0, 400, 100});
    SetField(input, "_label", label);
    input->SetText("ab");
    input->Focus();
    Type(Key::Left);
    TextInput::Compose("に");
    EXPECT_EQ(label->Text() + " " + input->Text(), "aにb ab");
    Tap({700, 500});
    input->Focus();
    Input::FeedText("ほ");  // some input methods commit their text when the player clicks elsewhere
    Input::FeedMouse({700, 500}, {});
    Input::Feed(MouseButton::Left, true);
    Frame(2);
    EXPECT_EQ(events, "end aにb;end aにbほ;");
}

}  // namespace
}  // namespace Engine
