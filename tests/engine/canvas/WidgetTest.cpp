#include "CanvasFixture.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Toggle.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/scene/AssetFixture.h"

namespace Engine {
namespace {

using ButtonTest = CanvasTest;
using SliderTest = CanvasTest;
using ToggleTest = CanvasTest;
using LabelTest = CanvasTest;

/// Records the states that it is told to show.
class TalkingButton : public Button {
    REFLECTED(TalkingButton, Button)

  public:
    std::string shown;

  protected:
    void ShowState(TouchState state, bool instant) override {
        Super::ShowState(state, instant);
        shown += EnumName(state) + (instant ? "! " : " ");
    }
};
FIELDS(TalkingButton)

TEST_F(ButtonTest, ItOnlyRespondsToTapsWhileInteractable) {
    const auto group = Add<CanvasGroup>("Group", {0, 0, 400, 400});
    const auto button = Add<Image>("Button", {0, 0, 200, 200}, &RectangleOf(*group))
                            ->GetObject()
                            ->AddComponent<TalkingButton>();
    int clicks = 0;
    button->Clicked().Add([&] { clicks++; });
    button->shown.clear();

    Tap({50, 50});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(button->shown, "Pressed Normal ");
    button->shown.clear();
    button->SetInteractable(false);
    Tap({50, 50});
    button->SetInteractable(true);
    group->SetInteractable(false);
    Tap({50, 50});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(button->shown, "Disabled Normal Disabled ");
    button->Clicked().Clear();
    group->SetInteractable(true);
    Tap({50, 50});
    EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonTest, ItsGraphicFadesToTheColourOfItsState) {
    const auto image = Add<Image>("Button", {0, 0, 200, 200});
    const auto button = image->GetObject()->AddComponent<Button>();
    StateColors colors;
    colors.disabled = {0.25f, 0.25f, 0.25f, 0.5f};
    colors.multiplier = 2;
    colors.fadeDuration = 0.2f;
    colors.normal = {0.5f, 0.5f, 0.5f, 0.5f};
    button->SetColors(colors);
    EXPECT_EQ(image->Tint(), Color::White);
    button->SetInteractable(false);
    Frame(1, 0.1f);
    EXPECT_NEAR(image->Tint().r, 0.75f, 0.001f);
    Frame(1, 0.15f);
    EXPECT_EQ(image->Tint(), Color(0.5f, 0.5f, 0.5f, 1));
    EXPECT_EQ(image->GetColor(), Color::White);
}

TEST_F(ButtonTest, ItsStateFollowsTheFinger) {
    const auto button = Add<Image>("Button", {0, 0, 200, 200})->GetObject()->AddComponent<TalkingButton>();
    button->shown.clear();
    Press({50, 50});
    Move({300, 300});
    Move({50, 50});
    button->GetObject()->SetActive(false);
    button->GetObject()->SetActive(true);
    EXPECT_EQ(button->shown, "Pressed Normal Pressed Normal! ");
}

TEST_F(SliderTest, ValuesAreClampedAndOnlyChangesAreReported) {
    const auto slider = Add<Slider>("Slider", {0, 0, 400, 100});
    std::vector<float> changes;
    slider->Changed().Add([&](float value) { changes.push_back(value); });
    slider->SetRange(1, 10);
    slider->SetValue(25);
    slider->SetValue(10);
    slider->SetWholeNumbers(true);
    slider->SetValue(3.6f);
    slider->SetValue(4);
    slider->SetValue(NAN);
    EXPECT_EQ(changes, (std::vector<float>{1, 10, 4}));
}

TEST_F(SliderTest, AFingerMovesTheHandle) {
    const auto slider = Add<Slider>("Slider", {0, 0, 400, 100});
    slider->GetObject()->AddComponent<Image>();
    Tap({50, 25});
    EXPECT_FLOAT_EQ(slider->Value(), 0.25f);
    Press({50, 25});
    Move({100, 30});
    EXPECT_FLOAT_EQ(slider->Value(), 0.5f);
    Move({900, 500});
    Release({900, 500});
    EXPECT_FLOAT_EQ(slider->Value(), 1);
    // Vertical drags are left to the list around it.
    Press({50, 25});
    Move({60, 80});
    Release({60, 80});
    EXPECT_FLOAT_EQ(slider->Value(), 1);
}

TEST_F(ToggleTest, ItReportsOnlyChanges) {
    const auto toggle = Add<Toggle>("Toggle", {0, 0, 200, 100});
    toggle->GetObject()->AddComponent<Image>();
    std::string changes;
    toggle->Changed().Add([&](bool isOn) { changes += isOn ? "on " : "off "; });
    toggle->SetOn(false);
    toggle->SetOn(true);
    toggle->SetOn(true);
    Tap({50, 25});
    EXPECT_EQ(changes, "on off ");
}

TEST_F(LabelTest, ItNeedsMoreHeightWhenItIsNarrow) {
    const auto label = Add<Label>("Label", {0, 0, 1000, 50});
    label->SetText("One two three four five six seven");
    const float line = label->PreferredHeight();
    RectangleOf(*label).SetWidth(200);
    EXPECT_GE(label->PreferredHeight(), 3 * line);
}

TEST_F(LabelTest, ItNeedsNoSecondLineIfItCanShrink) {
    const auto label = Add<Label>("Label", {0, 0, 1000, 50});
    label->SetText("One two three");
    const float line = label->PreferredHeight();
    SetField(label, "_minFontSize", 18.f);
    RectangleOf(*label).SetWidth(0.8f * label->PreferredWidth());
    EXPECT_LE(label->PreferredHeight(), line);
}

TEST_F(LabelTest, MarkupIsPlainTextUntilItIsEnabled) {
    const auto label = Add<Label>("Label", {0, 0, 1000, 50});
    label->SetText("<b>a</b>");
    const auto letters = [&] { return label->Layout().Glyphs().size(); };
    EXPECT_EQ(letters(), 8u);
    label->SetMarkup(true);
    EXPECT_EQ(letters(), 1u);
    label->SetText(LiteralText("<b>a</b>"));
    EXPECT_EQ(letters(), 8u);
}

TEST_F(LabelTest, AFadeCanKeepTheAlpha) {
    const auto label = Add<Label>("Label", {0, 0, 100, 50});
    label->FadeTo(Color::Clear, 1, false);
    Frame(1, 0.5f);
    EXPECT_EQ(label->Tint(), Color(0.5f, 0.5f, 0.5f, 1));
    label->FadeTo(Color::Clear, 0);
    EXPECT_EQ(label->Tint(), Color::Clear);
}

using ImageTest = CanvasTest;

TEST_F(ImageTest, ABarWithoutASpriteShowsItsColour) {
    GraphicsDevice device(960, 540);
    const auto bar = Add<Image>("Bar", {0, 0, 1920, 1080});
    bar->SetColor({1, 0, 0});
    bar->SetFillAmount(0.5f);
    Frame();
    const Picture screen = device.Screen().Read();
    EXPECT_EQ(screen.At(200, 270)[0], 255);
    EXPECT_EQ(screen.At(700, 270)[0], 0);
}

TEST_F(ImageTest, UnchangedScreensAreNotRedrawn) {
    GraphicsDevice device(960, 540);
    const auto image = Add<Image>("Image", {0, 0, 1920, 1080});
    const auto isDrawn = [&] {
        device.SetTarget(device.Screen());
        device.ClearColour(0, 0, 0, 1);  // visible until something is drawn over it
        Frame();
        const bool isSeen = device.Screen().Read().At(480, 270)[0] > 0;
        device.Present();
        return isSeen;
    };
    EXPECT_TRUE(isDrawn());
    EXPECT_FALSE(isDrawn());
    image->SetColor({1, 0, 0});
    EXPECT_TRUE(isDrawn());
    EXPECT_FALSE(isDrawn());
    device.ForceRedraw();
    EXPECT_TRUE(isDrawn());
    EXPECT_TRUE(isDrawn()) << "only one frame was drawn after ForceRedraw";

    const auto camera = SceneObject::CreateWith<Camera>("Camera");
    EXPECT_TRUE(isDrawn());
    EXPECT_TRUE(isDrawn()) << "an unchanged scene was not redrawn";
    camera->SetEnabled(false);
    EXPECT_TRUE(isDrawn()) << "the scene stayed on the screen";
    EXPECT_FALSE(isDrawn());
}

using PictureOnCanvasTest = AssetTest;

TEST_F(PictureOnCanvasTest, ItCanBePreparedWhileItIsHidden) {
    WritePictureFile(folder + "/Sign.png", Picture(64, 64));
    Device::Current().screen.SetResolution(960, 540);
    GraphicsDevice device(960, 540);
    const Ref<Canvas> canvas =
        SceneObject::Create("Canvas", nullptr, RectTransform::StaticType())->AddComponent<Canvas>();
    const Ref<Image> sign = SceneObject::CreateWith<Image>("Sign", canvas->GetTransform());
    const AssetRef<Sprite> picture = Assets::Load<Sprite>("Sign");
    sign->SetSprite(picture);
    const auto map = MakeAsset<Texture>(600, 600);  // too large to share a texture with small ones
    const auto radar = SceneObject::CreateWith<RawImage>("Radar", sign->GetTransform());
    radar->SetTexture(map);
    RectangleOf(*radar).SetSize({1920, 1080});
    sign->GetObject()->SetActive(false);
    const RoutineHandle preparing = canvas->StartRoutine(canvas->PrepareRoutine());
    ASSERT_TRUE(RunUntil([&] { return !preparing; }));
    EXPECT_TRUE(map->IsCopied());

    picture->GetTexture()->DropPixels();
    sign->GetObject()->SetActive(true);
    Frame();
    EXPECT_FALSE(picture->GetTexture()->HasPixels()) << "the pixels were read again";
}

}  // namespace
}  // namespace Engine
