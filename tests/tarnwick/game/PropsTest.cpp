#include "tarnwick/player/PlayerProps.h"

#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/defuse/BombRoomProps.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/room/RoomSingleton.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Game;
using Vornhelm::Tarnwick::Player::PlayerPropertyKeys;

namespace {

RoomPlayer MakePlayer(int32_t number, std::initializer_list<Realtime::Table::Entry> entries = {}) {
    return std::make_shared<Realtime::Player>(number, false, Realtime::MakeTable(entries));
}

/// Records which player properties change.
class Watcher : public RoomSingleton<Watcher> {
    REFLECTED(Watcher, RoomSingleton<Watcher>)

  public:
    std::string heard;
    void OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) override {
        heard += Realtime::ToText(Realtime::Value(playerAndChanges->at(1).As<Realtime::TableRef>())) + " ";
    }
};
FIELDS(Watcher)

class Props : public RoomTest {
  protected:
    const Realtime::Room& Room() { return *RoomService::Client().CurrentRoom(); }
    void Send(const Realtime::Table& changes) { RoomService::Client().SetRoomProperties(changes); }
};

}  // namespace

TEST_F(Props, MissingValuesWrongTypesAndNullPlayersReadAsDefaults) {
    const RoomPlayer liar = MakePlayer(1, {{"team", "both"},
                                           {"kills", "many"},
                                           {"uid", 5},
                                           {"avatar", 5},
                                           {"score", Realtime::MakeTable()},
                                           {"health", "well"}});
    for (const RoomPlayer& player : {MakePlayer(1), liar, RoomPlayer()}) {
        EXPECT_EQ(PlayerProps::GetTeam(player), Team::None);
        EXPECT_EQ(PlayerProps::GetKills(player), 0);
        EXPECT_EQ(PlayerProps::GetUid(player), "");
        EXPECT_EQ(PlayerProps::GetAvatar(player), std::nullopt);
        EXPECT_TRUE(PlayerPropertyKeys::IsDead(player));
        EXPECT_FALSE(PlayerPropertyKeys::IsUntouchableAt(player, 0));
    }
    EXPECT_EQ(PlayerProps::GetTeam(MakePlayer(7, {{"team", uint8_t(9)}})), Team::None);
    EXPECT_EQ(PlayerProps::SortByRank({liar, MakePlayer(2, {{"score", 1}})}).back(), liar);
    EXPECT_THROW(RoomPlayer()->Name(), NullReferenceError);
}

TEST_F(Props, OutsideARoomThereIsNoRoomAndNoPlayer) {
    EXPECT_TRUE(RoomService::Players().empty());
    EXPECT_THROW(RoomService::CurrentRoom(), InvalidOperationError);
}

TEST_F(Props, ClearingTheBombCarrierLeavesNone) {
    EnterRoom("room");
    Realtime::Table changes;
    Defuse::BombRoomProps::SetBombCarrier(changes, 7);
    Send(changes);
    EXPECT_EQ(Defuse::BombRoomProps::GetBombCarrier(Room()), 7);
    Defuse::BombRoomProps::ClearBombCarrier();
    EXPECT_EQ(Defuse::BombRoomProps::GetBombCarrier(Room()), -1);
}

TEST_F(Props, TheAssistGoesToTheLeastSufficientDamage) {
    EnterRoom("room");
    const RoomPlayer local = RoomService::Client().LocalPlayer();
    const RoomPlayer victim = MakePlayer(7), killer = MakePlayer(8), gone = MakePlayer(9);
    PlayerProps::AddDamage(victim, killer, 90);
    EXPECT_EQ(PlayerProps::FindAssistant(victim, killer, 41), nullptr);
    PlayerProps::AddDamage(victim, local, 30);
    PlayerProps::AddDamage(victim, local, 20);
    PlayerProps::AddDamage(victim, victim, 45);  // from the bomb
    EXPECT_EQ(PlayerProps::GetDamage(victim, local), 50);
    EXPECT_EQ(PlayerProps::FindAssistant(victim, killer, 41), local);
    PlayerProps::AddDamage(victim, gone, 45);
    EXPECT_EQ(PlayerProps::FindAssistant(victim, killer, 41), nullptr)
        << "the assist of a player who has left went to somebody else";
    PlayerProps::ClearDamage(victim);
    EXPECT_EQ(PlayerProps::GetDamage(victim, killer), 0);
}

// The scoreboard and the team stats must be notified of these changes, although no client sends them.
TEST_F(Props, HealthChangesAreReportedLikeOtherProperties) {
    const RoomPlayer player = MakePlayer(1);
    const Ref<Watcher> watcher = Watcher::Instance();
    for (const int health : {100, 100, 30, -5, 0}) PlayerPropertyKeys::SetHealth(player, health);
    EXPECT_EQ(watcher->heard, "{health: 100} {dead: False} {health: 30} {health: 0} {dead: True} ");
    PlayerPropertyKeys::SetArmor(player, -1);
    EXPECT_EQ(PlayerPropertyKeys::Armor(player), 0);
}

// Each client counts health and damage itself. Otherwise, a modified client could make its player immortal.
TEST_F(Props, UnsentKeysAreAcceptedFromNobody) {
    EnterRoom("room");
    Guest guest;
    LetIn(guest);
    const RoomPlayer cheat = RoomService::Players().back(), local = RoomService::Client().LocalPlayer();
    PlayerPropertyKeys::SetHealth(cheat, 10);
    PlayerProps::AddDamage(cheat, local, 50);
    guest.client.SetPlayerProperties(
        guest.client.LocalPlayer(),
        {{"health", 100'000}, {"damage", Realtime::MakeTable()}, {"dead", false}, {"told", true}});
    ASSERT_TRUE(PlayUntil(guest, [&] { return cheat->Properties()->Has("told"); }));
    EXPECT_EQ(PlayerPropertyKeys::Health(cheat), 10);
    EXPECT_EQ(PlayerProps::GetDamage(cheat, local), 50);
    EXPECT_FALSE(cheat->Properties()->Has("dead"));

    Guest later;  // gets the properties from the server
    later.client.SetUnsentKeys({"health"});
    LetIn(later);
    EXPECT_TRUE(later.client.FindPlayer(2)->Properties()->Has("told"));
    EXPECT_FALSE(later.client.FindPlayer(2)->Properties()->Has("health"));
}

TEST_F(Props, ClearingAPlayerAlsoRemovesUnsentKeys) {
    EnterRoom("room");
    Guest guest;
    guest.client.SetUnsentKeys({"health"});
    LetIn(guest);
    const RoomPlayer local = RoomService::Client().LocalPlayer();
    const RoomPlayer seen = guest.client.FindPlayer(local->ActorNumber());
    PlayerProps::SetMoney(local, 800);
    PlayerPropertyKeys::SetHealth(local, 100);
    seen->Properties()->Put("health", 100);
    ASSERT_TRUE(PlayUntil(guest, [&] { return seen->Properties()->Has("money"); }));
    PlayerPropertyKeys::ClearProperties(local);
    EXPECT_TRUE(local->Properties()->IsEmpty());
    EXPECT_TRUE(PlayUntil(guest, [&] { return seen->Properties()->IsEmpty(); }));
}

TEST_F(Props, ATeamIsEliminatedWhenNoneOfItsPlayersIsAlive) {
    const RoomPlayers players{MakePlayer(1, {{"team", Team::Ct}, {"health", 0}}),
                              MakePlayer(2, {{"team", Team::Ct}}),
                              MakePlayer(3, {{"team", Team::Tr}, {"health", 5}})};
    EXPECT_TRUE(PlayerProps::IsTeamEliminated(players, Team::Ct));
    EXPECT_FALSE(PlayerProps::IsTeamEliminated(players, Team::Tr));
    EXPECT_TRUE(PlayerProps::IsTeamEliminated({}, Team::Tr));
}

TEST_F(Props, PlayersAreRankedByPointsAndThenByFewerDeaths) {
    const RoomPlayers players{MakePlayer(1, {{"score", 2}, {"deaths", 5}}), MakePlayer(2, {{"score", 9}}),
                              MakePlayer(3, {{"score", 2}, {"deaths", 1}}),
                              MakePlayer(4, {{"score", 2}, {"deaths", 5}})};
    std::vector<int> order;
    for (const auto& player : PlayerProps::SortByRank(players)) order.push_back(player->ActorNumber());
    EXPECT_EQ(order, (std::vector{2, 3, 1, 4}));
}

TEST_F(Props, MatchResultsRemainWhenPlayersLeave) {
    EnterRoom("room");
    const RoomPlayer local = RoomService::Client().LocalPlayer();
    PlayerProps::SetTeam(local, Team::Ct);
    PlayerProps::AddKill(local);
    EXPECT_EQ(PlayerProps::GetKills(local), 1);
    EXPECT_THROW(RoomProps::GetWinTeam(Room()), InvalidOperationError);

    const RoomPlayer gone = MakePlayer(50, {{"score", 3}});
    Realtime::Table changes;
    RoomProps::WriteFinalPlayers(changes, {local, gone});
    RoomProps::WriteWinPlayers(changes, WinPlayers({gone, local}));
    RoomProps::WriteWinTeam(changes, WinTeam(Team::Ct, gone, 2));
    RoomProps::WriteFinalWinTeam(changes, FinalWinTeam::Draw());
    RoomProps::WriteMatchMvp(changes, local);
    RoomProps::WriteConsecutiveLoss(changes, Team::Tr);
    Send(changes);

    const WinPlayers winners = RoomProps::GetWinPlayers(Room());
    EXPECT_EQ(PlayerProps::GetScore(winners.GetFirstPlace()), 3);
    EXPECT_TRUE(winners.GetSecondPlace()->IsLocal());
    EXPECT_FALSE(winners.HasThirdPlace());
    EXPECT_EQ(RoomProps::GetWinTeam(Room()).GetWinTeam(), Team::Ct);
    EXPECT_EQ(RoomProps::GetWinTeam(Room()).GetMvpPlayer(), nullptr) << "found an MVP who is not in the room";
    EXPECT_TRUE(RoomProps::GetFinalWinTeam(Room()).IsDraw());
    EXPECT_EQ(RoomProps::GetMatchMvp(Room()), local);
    EXPECT_EQ(RoomProps::GetConsecutiveLosses(Room(), Team::Tr), 1);

    Realtime::Table removal;
    RoomProps::WriteMatchMvp(removal, nullptr);
    Send(removal);
    EXPECT_EQ(RoomProps::GetMatchMvp(Room()), nullptr);
}

// These limits keep the end of a match fast: the final players are sorted, and each winner is looked up
// among them.
TEST_F(Props, AMatchHasAtMostThreeWinnersAnd255Players) {
    EnterRoom("room");
    const RoomPlayer local = RoomService::Client().LocalPlayer();
    Realtime::Table changes;
    changes.Set("winPlayers", Realtime::Ints(1000, local->ActorNumber()));
    RoomPlayers players{local};
    for (int i = 0; i < 1000; i++) players.push_back(MakePlayer(100 + i));
    RoomProps::WriteFinalPlayers(changes, players);
    Send(changes);
    EXPECT_EQ(RoomProps::GetWinPlayers(Room()).Players().size(), 3u);
    EXPECT_EQ(RoomProps::GetFinalPlayers(Room()).size(), 255u);
}
