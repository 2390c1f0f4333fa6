#include "tarnwick/game/ui/radar/RadarManager.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitRecord.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Game;
using namespace Vornhelm::Tarnwick::Game::Radar;

namespace {

/// The local player and a teammate, both raiders, and a guard. The other two are behind the camera.
class RadarTest : public Player::PlayerTest {
  protected:
    void Enter() override {
        Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
        Finish(RoomOperations::CreateRoom("room", {.playerTimeToLive = 60000}, {}, {}));
    }
    void SetUp() override {
        PlayerTest::SetUp();
        pool->RegisterPrefab<RadarManager>();
        players->StartRoutine(RadarManager::InstantiationRoutine({}));
        ASSERT_TRUE(RunUntil([] { return RadarManager::HasInstance(); }));
        radar = RadarManager::Instance();
        PlayerProps::SetTeam(RoomService::Client().LocalPlayer(), Team::Tr);
        Spawn();
        Join(mate, Team::Tr, "Tr_r1");
        Join(guard, Team::Ct, "Ct_g1");
        radar->BindPlayer(players->LocalPlayer());
    }

    void Join(Guest& guest, Team team, const std::string& model) {
        LetIn(guest);
        guest.client.SetPlayerProperties(guest.client.LocalPlayer(), {{"team", team}});
        Realtime::View* const view = guest.client.Instantiate(model, behind, {});
        guest.client.Call(*view, "InstantiateViaServer", {100, 0, false, false, 0.0f}, true);
        Ref<Player::PlayerController> body;
        ASSERT_TRUE(PlayUntil(guest, [&] {
            for (const auto& one : SceneObject::FindAllAnywhere<Player::PlayerController>()) {
                if (one->PlayerId() == guest.client.LocalPlayer()->ActorNumber()) body = one;
            }
            return body && Player::PlayerPropertyKeys::Health(body->RoomPlayer()) == 100;
        }));
        players->OnRemoteInstantiateEvent(body);  // as the first snapshot would do
    }
    void Report(Guest& guest, const std::string& what, const Guest& whom) {
        guest.client.Call(*guest.client.FindView(radar->NetworkView()->ViewId()), what,
                          {whom.client.LocalPlayer()->ActorNumber()});
    }
    /// Returns how many players are teammates, spotted, last seen and dead.
    std::string State(float timeout = 5) {
        const RadarState state = radar->GetState(timeout);
        return Format("{0} {1} {2} {3}", state.Teammates.size(), state.Spotted.size(), state.LastSeen.Count(),
                      state.Dead.Count());
    }
    bool Becomes(Guest& guest, const std::string& state) {
        return PlayUntil(guest, [&] { return State() == state; });
    }

    const Vector3 behind{3, 0, -50};
    Ref<RadarManager> radar;
    Guest mate, guard;
};

}  // namespace

TEST_F(RadarTest, ShowsOpponentsThatTheTeamSees) {
    EXPECT_EQ(State(), "1 0 0 0");
    Report(guard, "EnemySpottedViaServer", guard);
    Report(guard, "EnemySpottedViaServer", mate);
    ReceiveFrom(guard);
    EXPECT_EQ(State(), "1 0 0 0") << "shows reports of the other team";

    Report(mate, "EnemySpottedViaServer", guard);
    EXPECT_TRUE(Becomes(mate, "1 1 0 0"));
    Report(mate, "EnemyLostViaServer", guard);
    EXPECT_TRUE(Becomes(mate, "1 0 1 0"));
    EXPECT_EQ(radar->GetState(5).LastSeen.Values()[0].Position, behind);
    Frame(30);
    EXPECT_EQ(State(0.2f), "1 0 0 0") << "shows an opponent who was last seen too long ago";

    Report(mate, "EnemySpottedViaServer", guard);
    EXPECT_TRUE(Becomes(mate, "1 1 0 0"));
    mate.client.Disconnect();
    EXPECT_TRUE(Becomes(guard, "1 0 1 0")) << "still spotted, though nobody sees the opponent";
}

TEST_F(RadarTest, TheMarkOfADeadPlayerDisappearsWhenTheyLeave) {
    Report(mate, "EnemySpottedViaServer", guard);
    EXPECT_TRUE(Becomes(mate, "1 1 0 0"));
    Player::Hit::HitRecord record;
    record.Victim = RoomService::Client().FindPlayer(guard.client.LocalPlayer()->ActorNumber());
    record.Time = RoomService::Client().ServerTime();
    Player::PlayerPropertyKeys::SetHealth(record.Victim, 0);
    radar->OnHitEvent(record);
    EXPECT_EQ(State(), "1 0 0 1");
    guard.client.LeaveRoom();
    EXPECT_TRUE(Becomes(guard, "1 0 0 0"));
}

TEST_F(RadarTest, ReportsOfDeadPlayersAreIgnored) {
    const RoomPlayer shot = RoomService::Client().FindPlayer(mate.client.LocalPlayer()->ActorNumber());
    Player::PlayerPropertyKeys::SetHealth(shot, 0);
    Report(mate, "EnemySpottedViaServer", guard);
    ReceiveFrom(mate);
    Player::PlayerPropertyKeys::SetHealth(shot, 100);
    EXPECT_EQ(State(), "1 0 0 0") << "a dead player's report counts after the respawn";
}

TEST_F(RadarTest, RespawningDoesNotReportWhomTheDeathCameraSaw) {
    const auto body = players->FindPlayer(guard.client.LocalPlayer()->ActorNumber());
    body->OcclusionController()->SetVisible(true);
    radar->BindPlayer(players->LocalPlayer());
    DeliverTo(guard);
    ReceiveFrom(guard);  // a report would have come back by then
    EXPECT_EQ(State(), "1 0 0 0");
}
