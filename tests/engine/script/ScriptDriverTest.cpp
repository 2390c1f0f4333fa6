#include "engine/script/ScriptDriver.h"

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/audio/AudioSystem.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/CanvasFixture.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/ScrollArea.h"
#include "engine/canvas/TextInput.h"
#include "engine/runtime/Guid.h"
#include "engine/scene/Clock.h"

namespace Engine {
namespace {

class ScriptDriverTest : public CanvasTest {
  protected:
    template <class T>
    Ref<T> AddWidget(const char* name, float x) {
        const auto image = Add<Image>(name, {x, 100, 200, 100});
        return image->GetObject()->template AddComponent<T>();
    }

    std::string Run(const std::string& script) {
        std::istringstream input(script);
        std::ostringstream output;
        ScriptDriver driver({[this] {
                                 Frame(1, frameTime);
                                 besides();
                                 return true;
                             },
                             [] { return Picture(3, 2); }},
                            output);
        driver.Run(input);
        return output.str();
    }

    /// Called after each frame.
    std::function<void()> besides = [] {};

    float frameTime = 1.0f / 60;

    /// Returns why the script failed. Steps wait for a long time before they fail, so frames are longer here.
    std::string Failure(const std::string& script) {
        std::string failure = "it did not fail";
        frameTime = 0.25f;
        try {
            Run(script);
        } catch (const ScriptError& error) {
            failure = error.Message();
        }
        frameTime = 1.0f / 60;
        return failure;
    }
};

TEST_F(ScriptDriverTest, PressesVisibleObjects) {
    int presses = 0;
    const auto button = AddWidget<Button>("Buy", 0);
    button->Clicked().Add([&] { presses++; });
    EXPECT_EQ(Run("wait Canvas/Buy\n\n# twice\npress Buy\npress \"Buy\"\n"), "");
    EXPECT_EQ(presses, 2);

    EXPECT_NE(Failure("press Sell").find("not shown"), std::string::npos);
    EXPECT_NE(Failure("press Shop/Buy").find("not shown"), std::string::npos);
    button->SetInteractable(false);
    EXPECT_NE(Failure("press Buy").find("switched off"), std::string::npos);
    button->SetInteractable(true);
    const auto cover = Add<Image>("Cover", {0, 0, 300, 300});
    const std::string failure = Failure("run 0.1\npress Buy");
    EXPECT_NE(failure.find("line 2, press Buy: it is covered by Cover"), std::string::npos) << failure;
    EXPECT_NE(failure.find("  Buy: Image, Button\n"), std::string::npos)
        << "the tree is missing: " << failure;
    cover->GetObject()->SetActive(false);
    canvas->SetEnabled(false);
    EXPECT_NE(Failure("press Buy").find("not shown"), std::string::npos);
    EXPECT_EQ(Run("tap Buy\ntap Sell"), "");
    EXPECT_EQ(presses, 2);
    canvas->SetEnabled(true);
    Run("tap Buy");
    EXPECT_EQ(presses, 3);
}

TEST_F(ScriptDriverTest, TapsOnlyWhatNothingCovers) {
    std::string pressed;
    AddWidget<Button>("Ok", 0)->Clicked().Add([&] { pressed += "below "; });
    Add<Image>("Cover", {0, 0, 300, 300});
    Run("run 0.1\ntap Ok");
    EXPECT_EQ(pressed, "");
    AddWidget<Button>("Ok", 400)->Clicked().Add([&] { pressed += "above "; });
    Run("run 0.1\ntap Ok");
    EXPECT_EQ(pressed, "above ");
}

TEST_F(ScriptDriverTest, ClicksOnlyWhileTheMouseHasAPointer) {
    int presses = 0;
    AddWidget<Button>("Buy", 0)->Clicked().Add([&] { presses++; });
    Run("click Buy");
    EXPECT_EQ(presses, 1);
    EXPECT_TRUE(Input::Touches().empty());
    Input::SetMouseCaptured(true);
    EXPECT_NE(Failure("click Buy").find("no pointer"), std::string::npos);
    EXPECT_EQ(presses, 1);
}

TEST_F(ScriptDriverTest, FindsObjectsInAListByTheirText) {
    std::string pressed;
    for (const char* name : {"Bo", "Ann Example"}) {
        const auto row = AddWidget<Button>("Row", pressed.empty() ? 0 : 300);
        row->Clicked().Add([&pressed, name] { pressed = name; });
        const auto label = SceneObject::Create("Text", row->GetTransform(), RectTransform::StaticType())
                               ->AddComponent<Label>();
        label->SetText(name);
        pressed = "nothing";
    }
    Run("press Canvas/[Ann*]");
    EXPECT_EQ(pressed, "Ann Example");
    Run("press Canvas/[Bo]");
    EXPECT_EQ(pressed, "Bo");
    EXPECT_EQ(Run("read \"Canvas/[Ann Example]/Text\""), "Ann Example\n");
    EXPECT_NE(Failure("press Canvas/[Ann]").find("not shown"), std::string::npos);
}

TEST_F(ScriptDriverTest, TypesAndReads) {
    const auto field = AddWidget<TextInput>("Name", 0);
    const auto label = Add<Label>("Greeting", {400, 0, 400, 100});
    field->Submitted().Add([&](const std::string& text) { label->SetText("Hello " + text); });
    EXPECT_EQ(Run("type Name Ann  Example\nkey Enter down\nkey Enter up\nread Greeting"),
              "Hello Ann  Example\n");
    EXPECT_NE(Failure("type Greeting x").find("touch"), std::string::npos);
    EXPECT_NE(Failure("read Name").find("no text"), std::string::npos);
}

TEST_F(ScriptDriverTest, WaitsInGameTime) {
    const float start = Clock::Time();
    Run("run 1.5");
    EXPECT_NEAR(Clock::Time() - start, 1.5f, 0.001f);

    const auto late = SceneObject::Create("Late");
    late->SetActive(false);
    EXPECT_NE(Failure("wait Late 0.5").find("after 0.5 s"), std::string::npos);
    EXPECT_NEAR(Clock::Time() - start, 2, 0.01f);
    late->SetActive(true);
    Run("wait Late");
    besides = [&] { late->SetActive(false); };
    Run("gone Late");
}

TEST_F(ScriptDriverTest, WaitsForTextsAndForOtherPrograms) {
    const auto clock = Add<Label>("Clock", {0, 0, 400, 100});
    int time = 60;
    besides = [&] { clock->SetText("00:" + std::to_string(time -= 3)); };
    Run("see Clock 00:4*");
    EXPECT_EQ(time, 48);
    Run("see \"Clock\" 00:42");
    EXPECT_EQ(time, 42);

    const auto file = std::filesystem::temp_directory_path() / NewGuid();
    int lines = 0;
    besides = [&] { std::ofstream(file, std::ios::app) << "line " << ++lines << "\n"; };
    Run("await " + file.string());
    EXPECT_EQ(lines, 1);
    Run("await " + file.string() + " 3");
    EXPECT_EQ(lines, 3);
    std::filesystem::remove(file);
}

TEST_F(ScriptDriverTest, PassesOnKeysAndTouches) {
    Run("key Space down\nkey MouseRight down\ntouch 4 began 30 40.5");
    EXPECT_TRUE(Input::IsHeld(Key::Space) && Input::IsHeld(MouseButton::Right));
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].position, Vector2(30, 40.5f));
    for (const char* step :
         {"key Spaec down", "key Space", "touch 1 began 5", "touch x began 1 2", "dance", "quit now"}) {
        EXPECT_NE(Failure(step), "it did not fail") << step;
    }
}

/// Reads fingers like the touch controls of a match.
class Pedal : public Component, public TouchZone {
    REFLECTED(Pedal, Component)

  public:
    const RectTransform* TouchRectangle() const override { return isOn ? &RectangleOf(*this) : nullptr; }

    void EachFrame() override {
        for (const Touch& touch : Input::Touches()) {
            if (touch.isTaken || !RectangleOf(*this).Contains(touch.position - way)) continue;
            if (touch.phase == TouchPhase::Began) presses++;
            way = touch.phase == TouchPhase::Ended ? Vector2() : way + touch.movement;
        }
    }

    bool isOn = true;
    int presses = 0;
    Vector2 way;
};
FIELDS(Pedal)

TEST_F(ScriptDriverTest, TouchesZonesThatReadFingersThemselves) {
    const auto pedal = AddRectangle("Pedal", {0, 0, 400, 400})->GetObject()->AddComponent<Pedal>();
    Run("press Pedal\nhold Pedal\ndrag Pedal 30 -100\nrun 0.5");
    EXPECT_EQ(pedal->presses, 2);
    EXPECT_NEAR(Vector2::Distance(pedal->way, {30, -100}), 0, 0.01f);
    EXPECT_NE(Failure("release Pedal").find("no finger"), std::string::npos)
        << "it released the finger of another script";

    int clicks = 0;
    const auto pause = Add<Button>("Pause", {100, 100, 200, 200});
    pause->GetObject()->AddComponent<Image>();
    pause->Clicked().Add([&] { clicks++; });
    Run("press Pause");
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(pedal->presses, 2) << "the press also reached the pedal";
    EXPECT_NE(Failure("press Pedal").find("covered by Pause"), std::string::npos);
    pause->GetObject()->SetActive(false);
    pedal->isOn = false;
    EXPECT_NE(Failure("hold Pedal").find("switched off"), std::string::npos);
}

TEST_F(ScriptDriverTest, DragsListsByTheirRows) {
    const auto list = Add<ScrollArea>("List", {0, 0, 400, 400});
    list->GetObject()->AddComponent<Image>();
    const auto content = AddRectangle("Content", {0, -400, 400, 800}, &RectangleOf(*list));
    list->SetContent(content);
    const auto row = Add<Image>("Row", {0, 0, 400, 800}, content);
    int presses = 0;
    row->GetObject()->AddComponent<Button>()->Clicked().Add([&] { presses++; });
    const float before = list->VerticalPosition();
    Run("drag List 0 60\npress Row");
    EXPECT_LT(list->VerticalPosition(), before);
    EXPECT_EQ(presses, 1) << "the press only stopped the list";
    EXPECT_NE(Failure("press List").find("covered by Row"), std::string::npos);
}

TEST_F(ScriptDriverTest, LooksAroundWithTheMouse) {
    Input::SetMouseCaptured(true);
    Run("mouse 40 -20");
    EXPECT_GT(Input::Axis("LookX"), 0);
    EXPECT_LT(Input::Axis("LookY"), 0);
}

TEST_F(ScriptDriverTest, ErrorsMustBeRead) {
    Journal::Error("the door is stuck");
    EXPECT_EQ(Run("errors\nerrors"), "the door is stuck\n");
    Journal::Error("the door is stuck again");
    EXPECT_NE(Failure("run 0").find("1 error"), std::string::npos);
    Journal::TakeErrors();
}

TEST_F(ScriptDriverTest, PrintsWhichSoundsHaveStarted) {
    using Record = AudioSystem::Record;
    AudioSystem::Current().AddRecord({Record::Kind::Started, "Player/Step", {{"surface", 2}}, {}, 0});
    AudioSystem::Current().AddRecord({Record::Kind::Stopped, "Player/Step", {}, {}, 0});
    EXPECT_EQ(Run("sounds\nsounds"), "Player/Step surface=2\n");
}

TEST_F(ScriptDriverTest, SavesPictures) {
    const auto file = std::filesystem::temp_directory_path() / (NewGuid() + ".png");
    Run("picture " + file.string());
    EXPECT_EQ(ReadPictureFile(file).width, 3);
    std::filesystem::remove(file);
}

}  // namespace
}  // namespace Engine
