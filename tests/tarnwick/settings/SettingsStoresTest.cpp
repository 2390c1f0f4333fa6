#include "MemoryStore.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RectTransform.h"
#include "engine/system/Device.h"
#include "engine/system/Quality.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/settings/VideoSettingsStore.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Settings;

namespace {

class Runner : public Component {
    REFLECTED(Runner, Component)
};
FIELDS(Runner)

class SettingsStores : public GameTest {
  protected:
    void Run(Routine routine) {
        SceneObject::CreateWith<Runner>("runner")->StartRoutine(std::move(routine));
        Frame(4);
    }
    std::shared_ptr<MemoryStore> storage = std::make_shared<MemoryStore>();
};

}  // namespace

TEST_F(SettingsStores, OnlyMalformedAndUnknownValuesFallBackToTheirDefaults) {
    struct Case {
        const char* stored;
        const char* region;
        bool fpsCounter;
        Settings::Game::FieldOfViewType fov;
    };
    using enum Settings::Game::FieldOfViewType;
    for (const Case& each : std::initializer_list<Case>{
             {"", "", false, Standard},
             {R"({"RegionCode":"fra","FpsCounter":true,"FovType":1})", "fra", true, Increased},
             {R"({"RegionCode":7,"FpsCounter":true,"FovType":99,"New":[]})", "", true, Standard},
             {R"({"RegionCode":"fra","Fps)", "", false, Standard},
             {"[1]", "", false, Standard}}) {
        storage->texts[SettingsKey("game")] = each.stored;
        GameSettingsStore::Create(storage);
        const auto& settings = *GameSettingsStore::Instance().Settings();
        EXPECT_EQ(settings.RegionCode, each.region) << each.stored;
        EXPECT_EQ(settings.FpsCounter, each.fpsCounter) << each.stored;
        EXPECT_EQ(settings.FovType, each.fov) << each.stored;
    }
}

TEST_F(SettingsStores, RecordsAreStoredAfterListenersWereNotifiedAndCanBeReadBack) {
    ControlsSettingsStore::Create(storage);
    auto& store = ControlsSettingsStore::Instance();
    const auto settings = store.Settings();
    EXPECT_EQ(settings->Layout, nullptr);
    settings->Sensitivity = 2.5f;
    settings->Layout = std::make_shared<ControlsLayout>();
    settings->Layout->ZoneSplit = 0.6f;
    settings->Layout->Buttons = {{"JumpButton", {1, 2, 130, 0.5f}}};
    int changes = 0;
    store.AddChangedListener(
        Action<std::shared_ptr<ControlsSettings>>([&](std::shared_ptr<ControlsSettings> record) {
            EXPECT_EQ(record, settings);
            EXPECT_TRUE(storage->texts.empty());
            changes++;
        }));
    Run(store.ApplySettingsRoutine(settings));
    EXPECT_EQ(changes, 1);

    ControlsSettingsStore::Create(storage);
    const auto again = ControlsSettingsStore::Instance().Settings();
    EXPECT_EQ(again->Sensitivity, 2.5f);
    ASSERT_TRUE(again->Layout);
    EXPECT_EQ(again->Layout->Buttons.at(0).Placement.Width, 130);

    // Records are stored without null: a missing layout is written as zeros, and ignored when it is read.
    again->Layout = nullptr;
    Run(ControlsSettingsStore::Instance().ApplySettingsRoutine(again));
    EXPECT_NE(storage->texts[SettingsKey("controls")].find(R"("Layout":{)"), std::string::npos);
    ControlsSettingsStore::Create(storage);
    EXPECT_EQ(ControlsSettingsStore::Instance().Settings()->Layout, nullptr);
}

TEST_F(SettingsStores, APlacementKeepsTheProportionsOfItsControl) {
    const auto canvas = SceneObject::Create("canvas", nullptr, RectTransform::StaticType());
    const auto control = SceneObject::CreateWith<Image>("control", canvas->GetTransform());
    const Ref<RectTransform> rectangle = control->GetComponent<RectTransform>();
    const ControlPlacement placement{10, 20, 300, 0.5f};
    rectangle->SetSize({200, 100});
    ControlsSettingsStore::ApplyPlacement(rectangle, nullptr);
    ControlsSettingsStore::ApplyPlacement(rectangle, &placement);
    EXPECT_EQ(rectangle->LocalPosition(), Vector3(10, 20, 0));
    EXPECT_EQ(rectangle->Height(), 150);
    EXPECT_EQ(ControlsSettingsStore::CapturePlacement(*rectangle).Alpha, 0.5f);
    const ControlPlacement beside{9000, 20, 300, 1};  // from a wider screen
    ControlsSettingsStore::ApplyPlacement(rectangle, &beside);
    EXPECT_EQ(rectangle->ScreenRect().Center().x, float(Device::Current().screen.width));
    rectangle->SetSize({0, 100});
    ControlsSettingsStore::ApplyPlacement(rectangle, &placement);
    EXPECT_EQ(rectangle->Height(), 100);
}

TEST_F(SettingsStores, VideoDefaultsDependOnTheMemoryAndOnlyChangesRaiseEvents) {
    using Video::QualityLevel;
    Device::Current().memory = 1099;
    EXPECT_EQ(VideoSettingsStore::CreateDefaults().ModelQuality, QualityLevel::Low);
    Device::Current().memory = 1100;
    VideoSettingsStore::Create(storage);
    auto& store = VideoSettingsStore::Instance();
    std::string changes;
    store.AddModelLodChanged(Action<>([&] { changes += "model "; }));
    store.AddQualityLevelChanged(Action<>([&] { changes += "material "; }));
    store.AddEffectsQualityChanged(Action<>([&] { changes += "effects "; }));

    auto settings = store.Get();
    settings.TextureQuality = QualityLevel::Disabled;
    Run(store.ApplySettingsRoutine(settings));
    EXPECT_EQ(changes, "");
    EXPECT_EQ(Quality::Current().textureLimit, 3);
    settings.ModelQuality = QualityLevel::Medium;
    settings.EffectsQuality = QualityLevel::Low;
    Run(store.ApplySettingsRoutine(settings));
    EXPECT_EQ(changes, "model effects ");
    EXPECT_EQ(Quality::Current().maximumLevelOfDetail, 1);
    EXPECT_THROW(store.SetModelQuality(QualityLevel(7)), OutOfRangeError);
    EXPECT_EQ(store.Get().ModelQuality, QualityLevel::Medium);
}
