#include "tarnwick/game/ChatManager.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/ui/GameLogsView.h"
#include "tarnwick/game/ui/GameStateView.h"
#include "tarnwick/game/ui/KillLogView.h"
#include "tarnwick/game/ui/LevelLoadingView.h"
#include "tarnwick/game/ui/MessagesButton.h"
#include "tarnwick/game/ui/PauseButton.h"
#include "tarnwick/game/ui/PauseView.h"
#include "tarnwick/game/ui/PersonalGameStatsView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/game/ui/TeamSelectView.h"
#include "tarnwick/game/ui/chat/ChatView.h"
#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/game/ui/radar/RadarButton.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/PlayerRowComparer.h"
#include "tarnwick/room/NetworkObjectPool.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/ui/UiFixture.h"
#include "tarnwick/weapons/WeaponResources.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

using Player::PlayerPropertyKeys;

/// The local player and two others are guards; they play against three raiders.
class MatchViewsTest : public RoomTestOn<UiTest> {
  protected:
    void SetUp() override {
        RoomService::Client().SetNickName("Anna");
        EnterRoom("room", 10);
        for (int i = 0; i < 5; i++) {
            Guest& guest = guests.emplace_back();
            guest.client.SetNickName(names[size_t(i)]);
            LetIn(guest);
        }
        for (const RoomPlayer& player : RoomService::Players()) {
            player->Properties()->Set(PlayerProps::TeamKey, player->ActorNumber() <= 3 ? Team::Ct : Team::Tr);
            player->Properties()->Set(PlayerPropertyKeys::HealthKey, 100 - 20 * (player->ActorNumber() - 1));
            player->Properties()->Set(PlayerProps::ScoreKey, player->ActorNumber());
        }
        RoomService::Players().back()->Properties()->Set(PlayerPropertyKeys::HealthKey, 0);
        AvatarSupport::Instance()->Initialize(10);
    }
    std::array<const char*, 5> names{"Maren", "a name as long as can be", "Jorek", "Tilda", "Bo"};
    std::deque<Guest> guests;
};

TEST_F(MatchViewsTest, TeamStatsShowTeammatesHealthAndOpponentsDeaths) {
    const auto head = AddTemplate<TeamGameStatsView>("UI/Match/TeamStats");
    head->SetTime(3725);
    head->SetTimeVisible(true);
    head->Show();
    EXPECT_EQ(FindDescendant(*head, "Time")->GetComponent<Label>()->Text(), "02:05");
    const auto rows = [&](const char* team) { return FindDescendant(*head, team)->Children(); };
    const auto shown = [&](const char* team) {
        return std::ranges::count_if(rows(team),
                                     [](const auto& row) { return row->GetObject()->IsActive(); });
    };
    EXPECT_EQ(shown("Ct"), 3);
    EXPECT_EQ(shown("Tr"), 3);

    const auto change = [&](int actor, const char* key, int health) {
        const RoomPlayer& player = RoomService::Players()[size_t(actor - 1)];
        player->Properties()->Set(PlayerPropertyKeys::HealthKey, health);
        head->OnPlayerPropertiesChanged(player, Realtime::Table({{key, health}}));
    };
    const auto health = [&] { return FindDescendant(*rows("Ct")[2], "Health").As<RectTransform>()->Width(); };
    change(2, PlayerPropertyKeys::HealthKey, 50);
    EXPECT_EQ(health(), 24);
    const auto opponent = FindDescendant(*rows("Tr")[1], "Border")->GetComponent<Image>();
    change(4, PlayerPropertyKeys::HealthKey, 0);
    EXPECT_TRUE(opponent->IsEnabled()) << "marked an opponent as dead because of the health alone";
    change(4, PlayerPropertyKeys::DeadKey, 0);
    EXPECT_FALSE(opponent->IsEnabled());

    const RoomPlayer& deserter = RoomService::Players()[5];
    deserter->Properties()->Set(PlayerProps::TeamKey, Team::Ct);
    head->OnPlayerPropertiesChanged(deserter, Realtime::Table({{PlayerProps::TeamKey, Team::Ct}}));
    EXPECT_EQ(shown("Ct"), 4);
    head->SetCtScore(128);
    head->SetTrScore(117);
    TakePicture("head");
}

TEST_F(MatchViewsTest, TheBestPlayersOfBothTeamsAreMarkedAsLeaders) {
    const auto head = AddTemplate<PersonalGameStatsView>("UI/Match/PersonalStats");
    head->SetComparer(std::make_shared<PlayerRowComparer>());
    head->SetShowScores(true);
    head->SetMarkLeaders(true);
    head->Show();
    std::string board;
    for (const Ref<Transform>& row : FindDescendant(*head, "Players")->Children()) {
        if (!row->GetObject()->IsActive()) continue;
        board += FindDescendant(*row, "Score")->GetComponent<Label>()->Text();
        if (FindDescendant(*row, "Leader")->GetObject()->IsActive()) board += "!";
    }
    EXPECT_EQ(board, "6!543!21");
    TakePicture("personal");
}

TEST_F(MatchViewsTest, TheLocalPlayerIsListedLastInTheirTeam) {
    const auto select = AddTemplate<UI::TeamSelect::TeamSelectView>("UI/Match/TeamSelect");
    select->SetBackground(Level::LevelCatalog::FindByName("Quarry")->GetFullScreenImage());
    const auto names = [&](const char* side) {
        std::string all;
        for (const Ref<Transform>& row :
             FindDescendant(*select, Format("Safe/{0}/Side/Players", side))->Children()) {
            if (row->GetObject()->IsActive())
                all += FindDescendant(*row, "Name")->GetComponent<Label>()->Text() + ",";
        }
        return all;
    };
    const auto canJoin = [&](const char* side) {
        return FindDescendant(*select, Format("Safe/{0}/Side/Select", side))->GetObject()->IsActive();
    };
    select->Show();
    EXPECT_EQ(names("Guards"), "Maren,a name as long as can be,Anna,");
    EXPECT_EQ(names("Raiders"), "Jorek,Tilda,Bo,");
    EXPECT_TRUE(canJoin("Guards") && !canJoin("Raiders"));
    TakePicture("select");

    RoomService::Client().LocalPlayer()->Properties()->Set(PlayerProps::TeamKey, Team::None);
    select->Show();
    EXPECT_EQ(names("Guards"), "Maren,a name as long as can be,");
    EXPECT_FALSE(canJoin("Guards") || canJoin("Raiders"));

    // While the player looks at the guards, somebody else takes the last place there.
    select->Bind(Copy(Assets::Load<GameController>("GameModes/Controllers/Deathmatch")));
    Tap(CenterOf(*FindDescendant(*select, "Safe/Guards/Side")));
    EXPECT_TRUE(canJoin("Guards"));
    const RoomPlayer& quicker = RoomService::Players()[3];
    quicker->Properties()->Set(PlayerProps::TeamKey, Team::Ct);
    select->OnPlayerPropertiesChanged(quicker, *quicker->Properties());
    EXPECT_FALSE(canJoin("Guards"));
    EXPECT_EQ(FindDescendant(*select, "Safe/Title")->GetComponent<Label>()->Text(),
              "That team has enough players");
}

TEST_F(MatchViewsTest, PlayersHaveTheirOwnPicturesAndBrokenOnesAreIgnored) {
    const auto avatars = AvatarSupport::Instance();
    EXPECT_THROW(avatars->Initialize(10), InvalidOperationError);
    const RoomPlayer &local = RoomService::Client().LocalPlayer(), &other = RoomService::Players()[1];
    const auto nobody = AvatarSupport::GetAvatar(other);
    ASSERT_TRUE(nobody);
    Texture red(200, 100);
    red.SetPixels(std::vector<Color>(200 * 100, Color(1, 0, 0)));
    AvatarSupport::SetLocalAvatar(red.ToPng());
    ASSERT_TRUE(PlayerProps::GetAvatar(local));

    const auto publish = [&](const RoomPlayer& player, const Bytes& picture) {
        player->Properties()->Set(PlayerProps::AvatarKey, picture);
        avatars->OnPlayerPropertiesChanged(
            std::make_shared<Realtime::List>(Realtime::List{player, player->Properties()}));
    };
    publish(other, red.ToJpeg());  // of a size that the game never sends
    publish(other, {1, 2, 3});
    EXPECT_EQ(Journal::TakeErrors().size(), 2u);
    EXPECT_EQ(AvatarSupport::GetAvatar(other), nobody);
    publish(other, *PlayerProps::GetAvatar(local));
    const auto own = AvatarSupport::GetAvatar(other);
    EXPECT_NE(own, nobody);
    const Vector2 middle = own->Rectangle().Center();
    EXPECT_GT(own->GetTexture()->GetPixels(int(middle.x), int(middle.y), 1, 1)[0].r, 0.9f);
    avatars->OnPlayerLeft(other);
    EXPECT_EQ(AvatarSupport::GetAvatar(other), nobody);
}

TEST_F(MatchViewsTest, TheKillLogShowsTheLastThreeKills) {
    const auto log = AddTemplate<KillLogView>("UI/Match/KillLog");
    log->Hide();
    const RoomPlayers& all = RoomService::Players();
    const auto rifle = Inventory::WeaponResources::LoadParameters(Inventory::WeaponId::M4);
    ASSERT_TRUE(rifle);
    log->AddKill(all[3], nullptr, all[1], *rifle, true, true);
    log->AddKill(all[0], all[1], all[4], *rifle, false, false);
    log->AddKill(all[2], nullptr, all[4], *rifle, false, false);
    const auto victims = [&] {
        std::string names;
        std::map<float, std::string, std::greater<>> byHeight;
        for (const auto& line : log->GetObject()->FindAllInDescendants<KillLogItemView>()) {
            byHeight[RectangleOf(*line).AnchoredPosition().y] =
                FindDescendant(*line, "Victim")->GetComponent<Label>()->Text();
        }
        for (const auto& [height, name] : byHeight) names += name + ",";
        return names;
    };
    EXPECT_EQ(victims(), "Maren,Tilda,Tilda,");
    TakePicture("kills");
    log->AddKill(all[4], nullptr, all[0], *rifle, false, false);
    EXPECT_EQ(victims(), "Tilda,Tilda,Anna,");
    RoomService::Client().SetNickName(std::string(20, 'W'));
    log->AddKill(all[0], all[0], all[0], *rifle, true, true);
    for (const auto& line : log->GetObject()->FindAllInDescendants<KillLogItemView>())
        EXPECT_LE(RectangleOf(*line).Width(), RectangleOf(*log).Width());
    EXPECT_TRUE(log->IsShown());
    for (int i = 0; i < 35; i++) Frame(1, 0.1f);
    EXPECT_FALSE(log->IsShown());
}

TEST_F(MatchViewsTest, AButtonIsPressedUntilItsLastFingerIsLifted) {
    const auto button = SceneObject::CreateWith<Radar::RadarButton>("Button");
    bool isHeld = false;
    std::array<PointerEvent, 2> fingers;
    fingers[1].pointerId = 1;
    button->SetPressedHandler({button.Get(), [&] { isHeld = true; }});
    button->SetReleasedHandler({button.Get(), [&] { isHeld = false; }});
    button->OnPointerDown(fingers[0]);
    button->OnPointerDown(fingers[1]);
    button->OnPointerUp(fingers[0]);
    Frame();
    EXPECT_TRUE(isHeld);
    button->OnPointerUp(fingers[1]);
    EXPECT_FALSE(isHeld);
    button->OnPointerDown(fingers[0]);
    button->Hide();
    EXPECT_FALSE(isHeld);
}

TEST_F(MatchViewsTest, TheScoreboardFollowsTheRoomUntilTheMatchEnds) {
    Main::Inventory::InventoryManager::InitializeInstance();
    const auto board = AddTemplate<UI::StatisticsView>("UI/Match/Statistics");
    board->Hide();
    board->SetGameModeAndLevel("Deathmatch", "Quarry");
    board->SetComparer(std::make_shared<PlayerRowComparer>());
    const RoomPlayers& all = RoomService::Players();
    all[1]->Properties()->Set(PlayerProps::MvpCountKey, 2'147'483'647);  // only a modified client sends this
    const auto guards = [&] {
        std::string names;
        for (const auto& row : FindDescendant(*board, "Safe/Board/Guards/Players")->Children()) {
            if (row->GetObject()->IsActive())
                names += FindDescendant(*row, "Name")->GetComponent<Label>()->Text() + ",";
        }
        return names;
    };
    board->Show();
    EXPECT_EQ(guards(), "a name as long as can be,Maren,Anna,");
    board->SetCtScore(128);
    board->SetTrScore(117);
    board->SetShowMoney(true);
    board->RefreshAll();
    board->ShowCtWin("Victory");
    TakePicture("board");
    std::set<float> heights;
    for (const auto& row : FindDescendant(*board, "Safe/Board/Guards/Players")->Children()) {
        for (const auto& award : FindDescendant(*row, "Awards")->Children()) {
            if (row->GetObject()->IsActive() && award->GetObject()->IsActive())
                heights.insert(award->AsRectangle()->ScreenRect().Center().y);
        }
    }
    EXPECT_EQ(heights.size(), 1u);
    all[0]->Properties()->Set(PlayerProps::ScoreKey, 9);
    board->OnPlayerPropertiesChanged(all[0], *all[0]->Properties());
    EXPECT_EQ(guards(), "Anna,a name as long as can be,Maren,");
    board->SetPlayers({all[0], all[1]});
    all[1]->Properties()->Set(PlayerProps::ScoreKey, 99);
    board->RefreshAll();
    EXPECT_EQ(guards(), "Anna,Maren,");
}

TEST_F(MatchViewsTest, TextsCannotColourTheLog) {
    const auto log = AddTemplate<GameLogsView>("UI/Match/GameLogs");
    const auto lines = [&] {
        std::string texts;
        for (const auto& label : FindDescendant(*log, "Lines")->GetObject()->FindAllInDescendants<Label>())
            texts += label->Text();
        return texts;
    };
    log->AddPlayerLog(RoomService::Players()[1], "{0} has left");
    log->AddText("<color=#FF0000>red</color> {0}");
    log->AddValueLog("{0} points", 5);
    EXPECT_EQ(lines(),
              "<color=#e8ecef>Maren has left</color><color=#e8ecef>red {0}</color>"
              "<color=#e8ecef><color=#f2c14e>5</color> points</color>");
    TakePicture("log");
}

TEST_F(MatchViewsTest, ConstantTeamChangesHideNoMessages) {
    const auto log = AddTemplate<GameLogsView>("UI/Match/GameLogs");
    const auto changeTeams = [&] {
        for (int i = 0; i < 30; i++) log->AddPlayerLog(RoomService::Players()[1], "{0} joined the Guards");
    };
    changeTeams();
    log->AddPlayerMessage(RoomService::Players()[0], "They are at A", false);
    changeTeams();
    const auto lines = FindDescendant(*log, "Lines")->GetObject()->FindAllInDescendants<Label>();
    EXPECT_TRUE(std::ranges::any_of(
        lines, [](const auto& line) { return line->Text().find("They are at A") != std::string::npos; }));
}

TEST_F(MatchViewsTest, TheChatListsThePlayersWhoCanReadIt) {
    Main::Inventory::InventoryManager::InitializeInstance();
    const auto chat = AddTemplate<UI::Chat::ChatView>("UI/Match/Chat");
    chat->Hide();
    const auto readers = [&] {
        std::string names;
        for (const auto& row : FindDescendant(*chat, "Safe/Players")->Children()) {
            if (row->GetObject()->IsActive())
                names += FindDescendant(*row, "Name")->GetComponent<Label>()->Text() + ",";
        }
        return names;
    };
    chat->Show();
    Frame(2);
    EXPECT_EQ(readers(), "Maren,a name as long as can be,Jorek,Tilda,Bo,");
    TakePicture("chat");
    Tap(CenterOf(*FindDescendant(*chat, "Safe/Team")));
    EXPECT_EQ(readers(), "Maren,a name as long as can be,");
    chat->Hide();
    EXPECT_EQ(readers(), "");
}

TEST_F(MatchViewsTest, OnlyEnterSendsAMessage) {
    Main::Inventory::InventoryManager::InitializeInstance();
    NetworkObjectPool pool;
    pool.RegisterPrefab<ChatManager>();
    RoomService::Client().SetObjectPool(&pool);
    const auto chat = AddTemplate<UI::Chat::ChatView>("UI/Match/Chat");
    chat->StartRoutine(ChatManager::InstantiationRoutine({}));
    ASSERT_TRUE(RunUntil([] { return ChatManager::HasInstance(); }));

    const auto field = FindDescendant(*chat, "Safe/Field")->GetComponent<TextInput>();
    const auto write = [&](const char* text) {
        field->Focus();
        Input::FeedText(text);
        Frame();
    };
    write("They are");
    Tap(CenterOf(*FindDescendant(*chat, "Safe/Team")));
    EXPECT_FALSE(field->IsFocused());
    EXPECT_EQ(field->Text(), "They are") << "the text was sent without Enter";
    write(" in the tower");
    chat->Hide();
    chat->Show();
    EXPECT_EQ(field->Text(), "They are in the tower");
    field->Focus();
    Input::Feed(Key::Enter, true);
    Frame();
    EXPECT_EQ(field->Text(), "");
}

using PauseTest = UiTest;

TEST_F(PauseTest, OneFingerOrEscapePausesButNotASecondFinger) {
    int paused = 0;
    const auto button = AddTemplate<PauseButton>("UI/Match/PauseButton");
    button->SetClickHandler([&] { paused++; });
    Frame(2);
    Tap(CenterOf(*button));
    EXPECT_EQ(paused, 1);
    Touch(TouchPhase::Began, {100, 100}, 2);
    Tap(CenterOf(*button));
    EXPECT_EQ(paused, 1);
    const auto pressEscape = [&] {
        for (const bool isDown : {true, false}) {
            Input::Feed(Key::Escape, isDown);
            Frame();
        }
    };
    pressEscape();
    EXPECT_EQ(paused, 2);
    Add<Image>("Chat", {0, 0, 1920, 1080});
    Frame();
    pressEscape();
    EXPECT_EQ(paused, 2) << "paused instead of closing what lies over the match";
}

TEST_F(PauseTest, TapsJustAfterAScreenHasClosedDoNotPause) {
    int paused = 0;
    const auto button = AddTemplate<PauseButton>("UI/Match/PauseButton");
    button->SetClickHandler([&] { paused++; });
    Frame(2);
    button->IgnoreTapsBriefly();
    Tap(CenterOf(*button));
    EXPECT_EQ(paused, 0);
    Frame(1, 0.6f);
    Tap(CenterOf(*button));
    EXPECT_EQ(paused, 1);
}

TEST_F(PauseTest, AKeyActivatesTheLastMenuItemThatUsesIt) {
    const auto pause = AddTemplate<PauseView>("UI/Match/Pause");
    std::string story;
    const auto menu = pause->GetMenu();
    EXPECT_THROW(menu->AddItem("Nothing", {}), ArgumentNullError);
    menu->AddItem(
        "Resume", [&] { story += "r"; }, Key::Escape);
    menu->AddItem(
        "Leave", [&] { story += "l"; }, Key::Escape);
    Frame(2);
    Tap(CenterOf(*menu->GetObject()->FindAllInDescendants<Button>()[0]));
    Input::Feed(Key::Escape, true);
    Frame();
    Input::Feed(Key::Escape, false);
    Frame();
    EXPECT_EQ(story, "rl");
    TakePicture("pause");
}

TEST_F(PauseTest, UnreadMessagesAreShownOnThePauseButton) {
    const auto button = AddTemplate<MessagesPauseButton>("UI/Match/PauseButton");
    const auto isSeen = [&](const char* part) {
        return FindDescendant(*button, part)->GetObject()->IsActive();
    };
    for (const int count : {0, 3, 5, 0}) {
        button->SetUnreadCount(count);
        EXPECT_EQ(isSeen("Pause"), count == 0);
        EXPECT_EQ(isSeen("Messages"), count > 0);
    }
}

TEST_F(PauseTest, TheLoadingBarStartsEmpty) {
    const auto loading = AddTemplate<LevelLoadingView>("UI/Match/LevelLoading");
    loading->SetLevel(*Level::LevelCatalog::FindByName("Quarry"));
    loading->SetGameMode(*GameModes::Load("Deathmatch"));
    loading->SetProgress(0.4f);
    TakePicture("loading");
    loading->Show();
    EXPECT_EQ(FindDescendant(*loading, "Safe/Progress/Bar")->GetComponent<Image>()->FillAmount(), 0);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
