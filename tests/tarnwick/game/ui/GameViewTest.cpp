#include "tarnwick/game/ui/GameView.h"

#include "engine/scene/Templates.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/controls/hud/HUDView.h"
#include "tarnwick/controls/hud/ProgressView.h"
#include "tarnwick/core/Preferences.h"
#include "tarnwick/game/armsrace/ArmsRaceLevelUpIndicator.h"
#include "tarnwick/game/ui/PauseButton.h"
#include "tarnwick/game/ui/PersonalGameStatsView.h"
#include "tarnwick/game/ui/ScreenshotView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/game/ui/TutorialView.h"
#include "tarnwick/game/ui/chat/ChatButton.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/players/BadgeIcon.h"
#include "tarnwick/game/ui/players/StatisticsButton.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/ui/UiFixture.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

class PlainView : public View {
    REFLECTED(PlainView, View)
};
FIELDS(PlainView)

class SpecialView : public PlainView {
    REFLECTED(SpecialView, PlainView)
};
FIELDS(SpecialView)

/// Asks for changes of pings and teams, and records its calls.
class TeamsView : public View, public IPropertiesView {
    REFLECTED(TeamsView, View)

  public:
    const std::vector<std::string>& PropertyKeys() const override {
        static const std::vector<std::string> keys{"ping", PlayerProps::TeamKey};
        return keys;
    }
    void RefreshAll() override { story += "all "; }
    void OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) override {
        story += Engine::ToText(player->ActorNumber()) + " ";
    }
    std::string story;
};
FIELDS(TeamsView)

RoomPlayer MakePlayer(int32_t number, std::initializer_list<Realtime::Table::Entry> entries = {}) {
    return std::make_shared<RoomPlayer::element_type>(number, false, Realtime::MakeTable(entries));
}

class GameViewTest : public UiTest {
  protected:
    GameViewTest() {
        const Ref<RectTransform> place = AddRectangle("GameView", {0, 0, 1920, 1080});
        place->GetObject()->AddComponent<CanvasGroup>();
        view = place->GetObject()->AddComponent<GameView>();
    }
    template <class T>
    Ref<T> AddView(const char* name) {
        return Add<T>(name, {0, 0, 10, 10}, view->GetTransform().As<RectTransform>());
    }
    void Initialize() {
        view->StartRoutine(view->InitializeRoutine());
        Frame(2);
    }

    Ref<GameView> view;
};

TEST_F(GameViewTest, FindsEachViewByItsExactTypeAndHidesAll) {
    AddView<PlainView>("First");
    const auto last = AddView<PlainView>("Last");
    const auto special = AddView<SpecialView>("Special");
    special->Hide();
    const auto decoration = AddView<Image>("Decoration");
    EXPECT_THROW(view->GetView<PlainView>(), InvalidOperationError);
    Initialize();
    EXPECT_EQ(view->GetView<PlainView>(), last);
    EXPECT_EQ(view->GetView<SpecialView>(), special);
    EXPECT_FALSE(last->IsShown() || special->IsShown());
    EXPECT_TRUE(decoration->GetObject()->IsActive());
    EXPECT_THROW(view->GetView<TeamsView>(), KeyNotFoundError);
}

TEST_F(GameViewTest, NotifiesVisibleViewsOfThePropertiesTheyShow) {
    const auto panel = AddView<PlainView>("Panel");
    const auto nested = Add<TeamsView>("Nested", {0, 0, 10, 10}, panel->GetTransform().As<RectTransform>());
    const auto hidden = AddView<TeamsView>("Hidden");
    const RoomPlayer player = MakePlayer(7);
    EXPECT_THROW(view->DispatchPropertiesChanged(player, nullptr), InvalidOperationError);
    Initialize();
    view->DispatchPropertiesChanged(player, Realtime::MakeTable({{"money", 5}}));
    view->DispatchPropertiesChanged(player,
                                    Realtime::MakeTable({{"money", 5}, {PlayerProps::TeamKey, Team::Ct}}));
    view->DispatchPropertiesChanged(nullptr, nullptr);
    EXPECT_EQ(nested->story, "7 all ");
    EXPECT_EQ(hidden->story, "");
}

using MatchScreensTest = UiTest;

TEST_F(MatchScreensTest, EachScreenHasAViewAndStartsHidden) {
    world.SetSceneReader(ReadSceneFile);
    const auto match = LoadTab<GameView>("GameView");
    match->StartRoutine(match->InitializeRoutine());
    Frame(2);
    for (const Ref<Transform>& child : match->GetTransform()->Children()) {
        EXPECT_TRUE(child->GetComponent<View>()) << child->Name();
        EXPECT_FALSE(child->GetObject()->IsActive()) << child->Name();
    }
    EXPECT_TRUE(match->GetView<TeamGameStatsView>());
    EXPECT_TRUE(match->GetView<PersonalGameStatsView>());
    EXPECT_TRUE(match->GetView<UI::Final::FinalView>());
}

TEST_F(MatchScreensTest, TheScreenshotAfterADeathCoversNoButton) {
    world.SetSceneReader(ReadSceneFile);
    const auto match = LoadTab<GameView>("GameView");
    match->StartRoutine(match->InitializeRoutine());
    Frame(2);
    match->GetView<ScreenshotView>()->Show();
    const std::vector<Ref<View>> buttons{match->GetView<PauseButton>(),
                                         match->GetView<UI::Chat::ChatButton>(),
                                         match->GetView<UI::Statistics::StatisticsButton>()};
    for (const Ref<View>& button : buttons) {
        button->Show();
        Frame();
        EXPECT_TRUE(UiUtils::IsReachable(*button)) << button->Name();
    }
}

TEST_F(MatchScreensTest, HintsCloseEvenIfNothingCanBeStored) {
    Preferences().Set("read", "yes");
    const auto file = Device::Current().dataFolder / "preferences.json";
    std::filesystem::remove(file);
    std::filesystem::create_directories(file);  // a folder, which no file can replace
    const auto hints = AddTemplate<UI::TutorialView>("UI/Match/Tutorial");
    hints->Close();
    Frame();
    EXPECT_FALSE(hints);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(MatchScreensTest, HintsNameKeysAsPrintedOnTheKeyboard) {
    Input::SetKeyLabel(Key::W, "Z");  // as on French keyboards
    const auto hints = AddTemplate<UI::TutorialView>("UI/Match/Tutorial");
    const Ref<Transform> walking = hints->GetTransform()->FindChild("Keys")->FindChild("Walk");
    EXPECT_EQ(walking->FindChild("Key")->GetComponent<Label>()->Text(), "Z A S D");
}

TEST_F(MatchScreensTest, TouchHintsAreNotCutOff) {
    const auto hints = AddTemplate<UI::TutorialView>("UI/Match/Tutorial");
    hints->SetEnabled(false);  // without a player, the view would hide them
    for (const char* language : {"Spanish", "English"}) {
        Localization::SetLanguage(language);
        Frame();
        ExpectWholeTexts(*hints->GetTransform()->FindChild("Touch"));
    }
}

using HintsTest = Player::PlayerTest;

TEST_F(HintsTest, AreHiddenWhileSomethingElseIsInTheirPlace) {
    using Controls::PlayerControls;
    world.SetSceneReader(ReadSceneFile);
    const Ref<Canvas> canvas =
        SceneObject::Create("Canvas", nullptr, RectTransform::StaticType())->AddComponent<Canvas>();
    canvas->GetObject()->AddComponent<View>()->StartRoutine(
        PlayerControls::RunTransformRoutine(canvas->GetTransform()));
    ASSERT_TRUE(RunUntil([] { return bool(PlayerControls::Instance()); }));
    const Ref<PlayerControls> controls = PlayerControls::Instance();
    // Disabled, because the test shows the bar itself.
    controls->SetEnabled(false);
    controls->HudView()->SetEnabled(false);
    Spawn();
    controls->SetPlayer(players->LocalPlayer());

    const auto hints = Copy(Assets::Load<UI::TutorialView>("UI/Match/Tutorial"), canvas->GetTransform());
    const Ref<SceneObject> bar =
        controls->GetObject()->FindInDescendants<Controls::ProgressView>(true)->GetObject();
    for (const bool isActing : {false, true, false}) {
        bar->SetActive(isActing);
        Frame();
        const auto isShown = [&](const char* kind) {
            return hints->GetTransform()->FindChild(kind)->GetObject()->IsActive();
        };
        EXPECT_EQ(isShown("Touch") || isShown("Keys"), !isActing);
    }

    const auto nextWeapon =
        Copy(Assets::Load<ArmsRace::ArmsRaceLevelUpIndicator>("UI/Match/LevelUpIndicator"),
             canvas->GetTransform());
    const Ref<SceneObject> weaponHint =
        hints->GetTransform()->FindChild("Touch")->FindChild("Weapons")->GetObject();
    for (const bool hasMovedUp : {true, false}) {
        hasMovedUp ? nextWeapon->Show(1, 11) : nextWeapon->Hide();
        Frame();
        EXPECT_EQ(weaponHint->IsActiveSelf(), !hasMovedUp);
    }
    for (const bool isChoosing : {true, false}) {
        isChoosing ? controls->HudView()->ShowItemSelect() : controls->HudView()->HideItemSelect();
        Frame();
        EXPECT_EQ(weaponHint->IsActiveSelf(), !isChoosing);
    }
}

TEST_F(MatchScreensTest, NoPartOfTheHudCoversAnotherOrTheMiddle) {
    world.SetSceneReader(ReadSceneFile);
    const Ref<Transform> match = LoadTab<GameView>("GameView")->GetTransform();
    const Ref<Transform> controls = LoadTab<Controls::PlayerControls>("Controls")->GetTransform();
    const auto show = [&](const std::string& path) {
        const bool isOfMatch(match->FindChild(Split(path, "/")[0]));
        Ref<Transform> piece = isOfMatch ? match : controls->FindChild("Safe");
        for (const std::string& name : Split(path, "/")) {
            piece = piece->FindChild(name);
            piece->GetObject()->SetActive(true);
        }
        return piece;
    };

    const std::vector<std::string> always{"Radar",       "GameLogs",   "KillLog",     "VoiceChat",
                                          "PauseButton", "ChatButton", "VoiceButton", "StatisticsButton"};
    const std::vector<std::string> alive{"PlayerStats", "WeaponInfo",  "WeaponBuyButton", "ShootButton",
                                         "JumpButton",  "AimButton",   "CrouchButton",    "DropButton",
                                         "Alert",       "Untouchable", "GameState"};
    const std::vector<std::vector<std::string>> moments[]{
        {always, alive, {"TeamStats", "Money", "BombOwner", "ActionButton", "Progress"}},
        {always, alive, {"PersonalStats", "NextWeapon", "LevelUpIndicator"}},
        {always, {"TeamStats", "WhoKill"}},
        {always,
         {"TeamStats", "PlayerStats", "WeaponInfo", "Progress", "Spectator/Safe/Previous",
          "Spectator/Safe/Player", "Spectator/Safe/Next"}}};
    // A phone with a notch on the left and a bar below, an ordinary phone, and a tablet.
    for (const auto& [width, safeArea] : {std::pair(2400, Rect(0.04f, 0.05f, 0.96f, 0.95f)),
                                          {1920, Rect(0, 0, 1, 1)},
                                          {1440, Rect(0, 0, 1, 1)}}) {
        SetScreen(width, 1080);
        Device::Current().screen.safeArea = safeArea;
        const Rect safe(safeArea.x * float(width), safeArea.y * 1080, safeArea.width * float(width) + 1,
                        safeArea.height * 1080 + 1);
        for (const auto& moment : moments) {
            std::vector<Ref<Transform>> pieces;
            for (const auto& paths : moment) {
                for (const std::string& path : paths) pieces.push_back(show(path));
            }
            Frame(20);  // some grow to their final size first
            std::vector<std::pair<std::string, Rect>> places{
                {"the middle", {float(width) / 2 - 200, 460, 400, 160}}};
            for (const Ref<Transform>& piece : pieces) {
                const Rect place = piece->AsRectangle()->ScreenRect();
                EXPECT_TRUE(safe.Contains(place.Min()) && safe.Contains(place.Max())) << piece->Name();
                for (const auto& [name, other] : places) {
                    EXPECT_FALSE(place.Overlaps(other))
                        << piece->Name() << " covers " << name << " at " << width;
                }
                places.emplace_back(piece->Name(), place);
            }
        }
    }
}

TEST_F(GameViewTest, OnlyBadgesThatExistAreShown) {
    using Main::Inventory::InventoryItemId;
    Main::Inventory::InventoryManager::InitializeInstance();
    const auto image = Add<Image>("Badge", {0, 0, 50, 50});
    UI::BadgeIcon::Show(image, MakePlayer(1));
    EXPECT_FALSE(image->IsEnabled());
    UI::BadgeIcon::Show(image, MakePlayer(2, {{"badge", InventoryItemId::MedalAssistanceGold}}));
    EXPECT_TRUE(image->IsEnabled() && image->GetSprite());
    UI::BadgeIcon::Show(image, MakePlayer(3, {{"badge", int32_t(99999)}}));
    EXPECT_FALSE(image->IsEnabled());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
