#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/Templates.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/effects/camera/KillCamera.h"
#include "tarnwick/game/spectator/SpectatorController.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/camera/PlayerMainCamera.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

using Controls::PlayerControls;
using Player::PlayerController;
using Player::PlayerPropertyKeys;

/// The local player, a raider, is dead. Two of the others can be watched; the third is a guard.
class SpectatorTest : public Player::PlayerTest {
  protected:
    void SetUp() override {
        PlayerTest::SetUp();
        world.SetSceneReader(ReadSceneFile);
        const auto canvas =
            SceneObject::Create("Canvas", nullptr, RectTransform::StaticType())->AddComponent<Canvas>();
        canvas->GetObject()->AddComponent<View>()->StartRoutine(
            PlayerControls::RunTransformRoutine(canvas->GetTransform()));
        ASSERT_TRUE(RunUntil([] { return bool(PlayerControls::Instance()); }));
        PlayerProps::SetTeam(RoomService::Client().LocalPlayer(), Team::Tr);
        for (const Team team : {Team::Tr, Team::Ct, Team::Tr}) Join(team);

        const auto main = Copy(Assets::Load<Camera>(Player::PlayerPaths::MainCamera));
        main->GetObject()->AddComponent<Effects::KillCamera>();
        const auto fps = Copy(Assets::Load<Camera>(Player::PlayerPaths::FirstPersonCamera));
        spectator->SetCameras(fps, main);
        spectator->SetModeChangedHandler([this](bool isOn) { events += isOn ? "on " : "off "; });
        spectator->SetCancelledHandler([this] { events += "nobody "; });
        spectator->SetTargetChangedHandler(
            [this](const RoomPlayer& player) { events += ToText(player->ActorNumber()) + " "; });
    }

    void Join(Team team) {
        Guest& guest = guests.emplace_back();
        LetIn(guest);
        const int32_t number = guest.client.LocalPlayer()->ActorNumber();
        guest.client.SetPlayerProperties(guest.client.LocalPlayer(), {{PlayerProps::TeamKey, team}});
        const Realtime::View* const body =
            guest.client.Instantiate(team == Team::Tr ? "Tr_r1" : "Ct_g1", start, Quaternion::Identity);
        guest.client.Call(*body, "InstantiateViaServer", {100, 0, false, false, 0.0f}, true);
        Ref<PlayerController> character;
        ASSERT_TRUE(PlayUntil(guest, [&] {
            for (const auto& each : SceneObject::FindAllAnywhere<PlayerController>()) {
                if (each->PlayerId() == number) character = each;
            }
            return character && !character->IsDead() && PlayerProps::GetTeam(Of(number)) == team;
        }));
        character->PostInitialize();
    }
    static RoomPlayer Of(int32_t number) { return RoomService::Client().FindPlayer(number); }
    std::string TakeEvents() { return std::exchange(events, ""); }

    std::deque<Guest> guests;
    const Ref<SpectatorController> spectator = SceneObject::CreateWith<SpectatorController>("Spectator");
    std::string events;
};

TEST_F(SpectatorTest, CyclesThroughLivingTeammatesUntilNoneIsLeft) {
    const auto views = [&] {
        std::string modes;
        for (const int number : {2, 3, 4}) {
            modes += players->FindPlayer(number)->ViewMode() == Player::ViewMode::FPS ? "1" : "3";
        }
        return modes;
    };
    spectator->StartSpectating();
    EXPECT_EQ(TakeEvents(), "on 2 ");
    EXPECT_EQ(views(), "133");
    spectator->Next();
    EXPECT_EQ(views(), "331");
    EXPECT_EQ(PlayerControls::Instance()->GetPlayer(), players->FindPlayer(4));
    spectator->Next();
    spectator->Previous();
    EXPECT_EQ(TakeEvents(), "4 2 4 ");

    Player::Hit::HitRecord hit;
    hit.Shooter = Of(3);
    hit.Victim = Of(4);
    spectator->OnHitEvent(hit);
    EXPECT_EQ(TakeEvents(), "") << "left a player who is still alive";
    PlayerPropertyKeys::SetHealth(Of(4), 0);
    spectator->OnHitEvent(hit);
    ASSERT_TRUE(RunUntil([&] { return !events.empty(); }));
    EXPECT_EQ(TakeEvents(), "2 ");

    guests[0].client.LeaveRoom();
    ASSERT_TRUE(PlayUntil(guests[0], [&] { return !events.empty(); }));
    EXPECT_EQ(TakeEvents(), "off nobody ");
    EXPECT_FALSE(PlayerControls::Instance()->GetPlayer());
    spectator->StartSpectating();
    EXPECT_EQ(TakeEvents(), "on off nobody ");
}

TEST_F(SpectatorTest, WaitsForTeammatesUntilTheLocalPlayerRespawns) {
    const auto begin = [&](int number) {
        PlayerPropertyKeys::SetHealth(Of(number), 100);
        players->FindPlayer(number)->PostInitialize();
    };
    for (const int number : {2, 4}) PlayerPropertyKeys::SetHealth(Of(number), 0);
    spectator->StartSpectating();
    EXPECT_EQ(TakeEvents(), "on off nobody ");
    begin(4);
    EXPECT_EQ(TakeEvents(), "on 4 ");
    begin(2);
    PlayerPropertyKeys::SetHealth(Of(4), 0);
    spectator->Next();
    EXPECT_EQ(TakeEvents(), "2 ");

    PlayerPropertyKeys::SetHealth(Of(2), 0);
    spectator->Next();
    EXPECT_EQ(TakeEvents(), "off nobody ");
    spectator->CancelSpectatorMode();
    begin(2);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(SpectatorTest, EndsWhenTheLocalPlayerRespawns) {
    spectator->StartSpectating();
    const auto camera = SceneObject::FindAnywhere<Player::PlayerMainCamera>();
    EXPECT_TRUE(camera->GetTransform()->Parent());
    spectator->CancelSpectatorMode();
    spectator->CancelSpectatorMode();
    EXPECT_EQ(TakeEvents(), "on 2 off ");
    EXPECT_EQ(players->FindPlayer(2)->ViewMode(), Player::ViewMode::TPS);
    EXPECT_FALSE(camera->GetTransform()->Parent()) << "the camera is still attached to the watched player";
    EXPECT_FALSE(PlayerControls::Instance()->GetPlayer());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
