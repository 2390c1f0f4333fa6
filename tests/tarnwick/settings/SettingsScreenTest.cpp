#include "../ui/UiFixture.h"
#include "MemoryStore.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Templates.h"
#include "engine/system/Quality.h"
#include "engine/text/Localization.h"
#include "tarnwick/controls/layout/ControlsCustomization.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/settings/AudioSettingsStore.h"
#include "tarnwick/settings/LoaderSettings.h"
#include "tarnwick/settings/SettingsController.h"

namespace Vornhelm::Tarnwick::Settings {
namespace {

using Video::QualityLevel;

class SettingsScreen : public UiTest {
  protected:
    SettingsScreen() {
        world.SetSceneReader(ReadSceneFile);
        SetScreen(1280, 720);
    }

    /// Reads the stored settings, as a new start of the game does, and opens their screen.
    void Start() {
        LoaderSettings::Initialize(storage);
        if (screen) {
            Destroy(screen->GetObject());
            Scene::Unload("Settings");
            Frame(2);
        }
        screen = LoadTab<SettingsController>("Settings");
        screen->Init();
        Reopen();
    }
    void Reopen() {
        screen->Open();
        Frame(2);
    }

    /// Returns the visible object at a path. Each name may be anywhere below the one before it.
    Ref<SceneObject> Find(const std::string& path) const { return FindBelow(screen->GetTransform(), path); }
    static Ref<SceneObject> FindBelow(const Ref<Transform>& place, const std::string& path) {
        const size_t slash = path.find('/');
        for (const Ref<Transform>& at : place->GetObject()->FindAllInDescendants<Transform>()) {
            if (at == place || at->Name() != path.substr(0, slash)) continue;
            if (slash == std::string::npos) return at->GetObject();
            return FindBelow(at, path.substr(slash + 1));
        }
        throw Error("nothing is shown at " + path);
    }
    void TapOn(const std::string& path) {
        Tap(CenterOf(*Find(path)->GetTransform()));
        Frame(4);  // a save takes some frames
    }
    std::string Read(const std::string& path) const { return Find(path)->FindInDescendants<Label>()->Text(); }
    bool CanSave() const { return Find("Save")->GetComponent<Button>()->IsInteractable(); }

    /// Presses the button with this text in the open dialog.
    void Answer(const std::string& text) {
        ASSERT_EQ(OpenDialogs().size(), 1u);
        for (const Ref<Button>& button : OpenDialogs()[0]->GetObject()->FindAllInDescendants<Button>()) {
            if (button->GetObject()->FindInDescendants<Label>()->Text() != text) continue;
            Tap(CenterOf(*button));
            return Frame(4);
        }
        FAIL() << "there is no button with the text " << text;
    }

    std::shared_ptr<MemoryStore> storage = std::make_shared<MemoryStore>();
    Ref<SettingsController> screen;
};

TEST_F(SettingsScreen, SavedSettingsApplyAtOnceAndSurviveARestart) {
    Start();
    EXPECT_FALSE(CanSave());
    TapOn("PickUp/Switch");
    EXPECT_TRUE(CanSave());
    EXPECT_TRUE(GameSettingsStore::Instance().Settings()->SwitchWeaponOnPickup);
    TapOn("Save");
    EXPECT_FALSE(CanSave());
    EXPECT_FALSE(GameSettingsStore::Instance().Settings()->SwitchWeaponOnPickup);

    TapOn("Tabs/Sound");
    Find("Volume")->FindInDescendants<FloatSlider>()->SetValue(0.25f);
    EXPECT_EQ(AudioSystem::Current().ListenerVolume(), 0.7f);
    TapOn("Save");
    EXPECT_EQ(AudioSystem::Current().ListenerVolume(), 0.25f);

    TapOn("Tabs/Controls");
    Find("Sensitivity")->FindInDescendants<FloatSlider>()->SetValue(2);
    TapOn("Save");
    TapOn("Tabs/Video");
    const auto textures = Find("VideoPage")->FindAllInDescendants<Video::QualityLvlField>().at(1);
    textures->SetValue(QualityLevel::VeryLow);
    TapOn("Save");
    EXPECT_EQ(Quality::Current().textureLimit, 3);

    Start();
    EXPECT_FALSE(Find("PickUp/Switch")->GetComponent<Toggle>()->IsOn());
    EXPECT_EQ(AudioSystem::Current().ListenerVolume(), 0.25f);
    TapOn("Tabs/Controls");
    EXPECT_EQ(Find("Sensitivity")->FindInDescendants<FloatSlider>()->Value(), 2);
    TapOn("Tabs/Video");
    EXPECT_EQ(Find("VideoPage")->FindAllInDescendants<Video::QualityLvlField>().at(1)->Value(),
              QualityLevel::VeryLow);
}

TEST_F(SettingsScreen, LeavingAsksWhatToDoWithUnsavedChanges) {
    Start();
    const auto isOn = [&] { return Find("FrameRate/Switch")->GetComponent<Toggle>()->IsOn(); };
    TapOn("FrameRate/Switch");
    TapOn("Safe/Close");
    Answer("Cancel");
    EXPECT_TRUE(screen->IsOpened() && isOn() && CanSave());
    TapOn("Tabs/Video");
    Answer("Cancel");
    EXPECT_TRUE(isOn());

    TapOn("Safe/Close");
    Answer("Don't save");
    EXPECT_FALSE(screen->IsOpened());
    Reopen();
    EXPECT_FALSE(isOn() || CanSave());

    TapOn("FrameRate/Switch");
    TapOn("Safe/Close");
    Answer("Save");
    EXPECT_FALSE(screen->IsOpened());
    EXPECT_TRUE(GameSettingsStore::Instance().Settings()->FpsCounter);
    EXPECT_TRUE(OpenDialogs().empty());

    Reopen();
    TapOn("Safe/Close");  // nothing to ask
    EXPECT_FALSE(screen->IsOpened());
}

TEST_F(SettingsScreen, AFailedSaveIsReportedAndKeepsTheChanges) {
    Start();
    storage->isFull = true;
    TapOn("FrameRate/Switch");
    TapOn("Safe/Close");
    Answer("Save");
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    Answer("OK");
    EXPECT_TRUE(OpenDialogs().empty());
    EXPECT_TRUE(screen->IsOpened() && CanSave());
    storage->isFull = false;
    TapOn("Save");
    EXPECT_FALSE(CanSave());
    Start();
    EXPECT_TRUE(Find("FrameRate/Switch")->GetComponent<Toggle>()->IsOn());
}

TEST_F(SettingsScreen, ResetShowsTheDefaultsWithoutSavingThem) {
    storage->texts[SettingsKey("audio")] = R"({"Volume":0.1,"VoiceChat":true,"VoiceVolume":0.5})";
    Device::Current().memory = 1099;
    Start();
    TapOn("Tabs/Sound");
    TapOn("Reset");
    EXPECT_FALSE(Find("VoiceChat/Switch")->GetComponent<Toggle>()->IsOn());
    EXPECT_EQ(AudioSettingsStore::Instance().Settings()->Volume, 0.1f);
    TapOn("Save");
    EXPECT_EQ(AudioSettingsStore::Instance().Settings()->Volume, 0.7f);
    TapOn("Reset");
    EXPECT_FALSE(CanSave());  // the defaults are already saved

    TapOn("Tabs/Video");
    TapOn("Reset");
    EXPECT_TRUE(CanSave());
    std::string levels;
    for (const auto& field : Find("VideoPage")->FindAllInDescendants<Video::QualityLvlField>()) {
        levels += Engine::ToText(field->Value()) + " ";
    }
    EXPECT_EQ(levels, "Low Low Low VeryLow ");  // this system offers no setting for the resolution
}

TEST_F(SettingsScreen, PlayersCanArrangeTheirControls) {
    Start();
    TapOn("Tabs/Controls");
    const auto open = [&] {
        Find("Arrange/Control/Open")->GetComponent<Button>()->Clicked().Raise();
        for (int i = 0; i < 200 && (i < 20 || !OpenDialogs().empty()); i++) Frame();
    };
    const auto placeOf = [&](const char* control) {
        const Vector2 center =
            CenterOf(*Find(Format("ArrangeControls/Controls/{0}", control))->GetTransform());
        return Vector2(std::round(center.x), std::round(center.y));
    };
    const auto drag = [&](Vector2 from, Vector2 to) {
        Press(from);
        Move(from + 0.5f * (to - from));
        Move(to);
        Release(to);
    };
    const auto stored = [] { return ControlsSettingsStore::Instance().Settings()->Layout; };
    open();
    const Vector2 built = placeOf("ShootButton");
    drag(built + Vector2(10, 5), {600, 405});
    EXPECT_EQ(placeOf("ShootButton"), Vector2(590, 400)) << "the button jumped to the finger";
    const auto size = Find("Tools/Size")->GetComponent<Controls::ControlsCustomizationField>();
    size->SetValue(1);
    EXPECT_EQ(placeOf("ShootButton"), Vector2(590, 400)) << "the button did not grow around its centre";
    // The joystick stays in its zone, even if that becomes smaller.
    drag(placeOf("Joystick/Base"), {1200, 700});
    EXPECT_EQ(placeOf("Joystick/Base"), Vector2(640, 432));
    drag(CenterOf(*Find("Zones/Handle")->GetTransform()), {640, 360});
    EXPECT_EQ(placeOf("Joystick/Base").y, 360);
    EXPECT_EQ(stored(), nullptr);
    TapOn("Tools/Save");
    ASSERT_TRUE(stored());
    EXPECT_EQ(stored()->ZoneSplit, 0.5f);
    const auto button = std::ranges::find(stored()->Buttons, "ShootButton", &ButtonPlacement::Name);
    ASSERT_NE(button, stored()->Buttons.end());
    EXPECT_EQ(button->Placement.Width, 400);
    EXPECT_EQ(std::ranges::count(stored()->Buttons, "JumpButton", &ButtonPlacement::Name), 0);

    TapOn("Tools/Reset");
    for (int i = 0; i < 20; i++) Frame();
    EXPECT_EQ(placeOf("ShootButton"), built);
    TapOn("Tools/Close");
    Answer("Don't save");
    EXPECT_EQ(stored()->ZoneSplit, 0.5f);
    open();
    EXPECT_EQ(placeOf("Joystick/Base"), Vector2(640, 360));

    drag(placeOf("CrouchButton"), {910, 200});
    TapOn("Tools/Save");
    const float fromSide = 1280 - placeOf("DropButton").x;
    const auto reopenOn = [&](int width) {
        TapOn("Tools/Close");
        SetScreen(width, 720);
        open();
    };
    reopenOn(960);
    EXPECT_EQ(960 - placeOf("DropButton").x, fromSide) << "the button's distance from the side has changed";
    drag(placeOf("DropButton"), placeOf("DropButton") + Vector2(0, 50));
    TapOn("Tools/Save");
    reopenOn(1280);
    EXPECT_EQ(placeOf("CrouchButton"), Vector2(910, 200))
        << "saving on a narrower screen moved a button that was not dragged";
    reopenOn(640);
    EXPECT_NEAR(placeOf("CrouchButton").y, 133, 1) << "the distance to the lower edge did not shrink";
    reopenOn(1280);

    // Accepting an invitation closes both screens.
    drag(placeOf("ShootButton"), {800, 300});
    screen->AskToClose();
    Frame(2);
    Answer("Don't save");
    EXPECT_FALSE(screen->IsOpened());
    Reopen();
    EXPECT_THROW(Find("ArrangeControls"), Error) << "the arranged controls still cover the settings";
}

// Another version of the game may have stored values that this one does not offer.
TEST_F(SettingsScreen, StoredValuesThatNoControlOffersDoNoHarm) {
    storage->texts[SettingsKey("game")] = R"({"RegionCode":"atlantis"})";
    storage->texts[SettingsKey("video")] =
        R"({"MaterialQuality":4,"TextureQuality":-1,"ModelQuality":2,"EffectsQuality":2,"ResolutionQuality":2})";
    storage->texts[SettingsKey("controls")] = R"({"SightColor":"#123456","Sensitivity":99})";
    Device::Current().kind = Device::Kind::Android;
    Start();
    EXPECT_EQ(Read("Region/Select"), "Not selected");
    TapOn("Tabs/Video");
    const auto levels = Find("VideoPage")->FindAllInDescendants<Video::QualityLvlField>();
    ASSERT_EQ(levels.size(), 5u);
    EXPECT_EQ(levels[0]->Value(), QualityLevel::High);
    EXPECT_EQ(levels[1]->Value(), QualityLevel::VeryLow);

    TapOn("Tabs/Controls");
    EXPECT_EQ(Find("Sensitivity")->FindInDescendants<FloatSlider>()->Value(), 3);
    const auto color = Find("SightColor")->FindInDescendants<SightColorField>();
    const auto sight = Find("Sight")->FindInDescendants<SightTypeField>();
    EXPECT_EQ(color->Value(), "#123456");
    EXPECT_EQ(sight->Image()->GetColor(), Color::TryParse("#123456"));
    TapOn("Tabs/Sound");
    TapOn("Tabs/Controls");
    EXPECT_EQ(color->Options().size(), 7u);  // the stored colour is offered only once
    color->SelectNext();
    EXPECT_EQ(sight->Image()->GetColor(), Color::TryParse(ControlsSettings::DefaultSightColor));
}

TEST_F(SettingsScreen, ARegionIsStoredWithTheOtherSettings) {
    ServiceAddress::Current().host = "127.0.0.1";
    Start();
    TapOn("Region/Select");
    const auto dialog = SceneObject::FindAnywhere<RegionSelectDialog>();
    ASSERT_TRUE(dialog);
    Input::Feed(Key::Escape, true);
    Frame();
    Input::Feed(Key::Escape, false);
    Frame(4);
    EXPECT_TRUE(screen->IsOpened() && !dialog->IsShown() && !CanSave());

    TapOn("Region/Select");
    Tap(CenterOf(*dialog->GetObject()->FindInDescendants<RegionSelectRow>()));
    Frame(4);
    EXPECT_EQ(Read("Region/Select"), "Frankfurt");
    EXPECT_EQ(GameSettingsStore::Instance().Settings()->RegionCode, "");
    TapOn("Save");
    EXPECT_EQ(RegionCatalog::SelectedRegion(), RegionCatalog::FindByCode("fra"));
}

TEST_F(SettingsScreen, EveryTextFitsInEveryLanguageOnEveryScreen) {
    for (const std::string& language : Localization::Languages()) {
        Localization::SetLanguage(language);
        Start();
        for (const Vector2 shape : {Vector2{1024, 768}, {1280, 720}, {2340, 1080}}) {
            SetScreen(int(shape.x), int(shape.y));
            Frame(2);
            for (const char* const tab : {"Game", "Video", "Controls", "Sound"}) {
                TapOn(std::string("Tabs/") + tab);
                for (const Ref<Label>& label : screen->GetObject()->FindAllInDescendants<Label>()) {
                    const auto& lines = label->Layout().Lines();
                    const size_t shown = lines.empty() ? 0 : lines.back().endByte;
                    EXPECT_EQ(shown, label->Text().size()) << language << " " << tab << ": " << label->Text();
                }
                TakePicture(Format("{0}-{1}-{2}", tab, language, int(shape.x)));
            }
        }
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Settings
