#include "engine/animation/Animator.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerEventsListener.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/player/sync/PlayerSnapshot.h"
#include "tarnwick/weapons/WeaponryController.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using Game::Team;

namespace {

/// Records spawns and removals of players.
class Witness : public Component, public PlayerEventsListener {
    REFLECTED(Witness, Component)

  public:
    void OnLocalPlayerInstantiated(const PlayerRef&) override { events += "own "; }
    void OnLocalPlayerDestroyed(const PlayerRef&) override { events += "own-gone "; }
    void OnRemotePlayerInstantiated(const PlayerRef&) override { events += "other "; }
    void OnRemotePlayerDestroyed(const PlayerRef&) override { events += "other-gone "; }
    std::string TakeEvents() { return std::exchange(events, ""); }

  private:
    std::string events;
};
FIELDS(Witness)

/// Counts the frames from a player's action until it is sent.
class SendingDelay : public Component, public StreamObserver {
    REFLECTED(SendingDelay, Component)

  public:
    void WriteStream(Realtime::List&, const Realtime::MessageInfo&) override {
        if (_lastFrame > 0) frames.push_back(Clock::FrameCount() - _lastFrame);
    }
    void ReadStream(const Realtime::List&, const Realtime::MessageInfo&) override {}
    std::vector<int> frames;

  protected:
    void EachFrame() override { _lastFrame = Clock::FrameCount(); }

  private:
    int _lastFrame = 0;
};
FIELDS(SendingDelay)

class PlayerLife : public PlayerTest {
  protected:
    void SetUp() override {
        PlayerTest::SetUp();
        players->AddPlayerListener(witness);
    }

    const Ref<Witness> witness = SceneObject::CreateWith<Witness>("Witness");
};

}  // namespace

TEST_F(PlayerLife, TheLocalPlayerSpawnsOncePerLifeAndWithinLimits) {
    Spawn(500, 60);
    EXPECT_EQ(witness->TakeEvents(), "own ");
    const auto player = players->LocalPlayer();
    const auto own = RoomService::Client().LocalPlayer();
    EXPECT_EQ(player->RoomPlayer(), own);
    EXPECT_EQ(player->Team(), Team::Tr);
    EXPECT_EQ(player->CachedTransform()->Position(), Vector3(3, 0, 0));
    EXPECT_EQ(player->Health(), 100) << "the player spawned with too much health";
    EXPECT_EQ(player->Armor(), 50);
    EXPECT_EQ(PlayerPropertyKeys::UntouchableDuration(own), 10);
    EXPECT_FALSE(players->FindPlayer(own->ActorNumber())) << "the local player was found among the others";
    EXPECT_THROW(Spawn(100, 0), InvalidOperationError);

    player->CancelUntouchable();
    EXPECT_TRUE(RunUntil([&] { return !PlayerPropertyKeys::IsUntouchableAt(own, 0); }));

    player->DestroyPlayer();
    EXPECT_EQ(witness->TakeEvents(), "own-gone ");
    EXPECT_FALSE(player->GetObject()->IsActive());
    EXPECT_EQ(player->PlayerId(), -1);
    Spawn(100, 0);
    EXPECT_EQ(witness->TakeEvents(), "own ");
}

TEST_F(PlayerLife, ActionsAreSentInTheFrameInWhichTheyHappen) {
    Spawn();
    const auto delay = players->LocalPlayer()->GetObject()->AddComponent<SendingDelay>();
    ASSERT_TRUE(RunUntil([&] { return !delay->frames.empty(); }));
    EXPECT_EQ(delay->frames.front(), 0);
}

TEST_F(PlayerLife, PlayersDieEvenIfTheHitCannotBeShown) {
    Spawn(100, 0);
    const auto hits = players->LocalPlayer()->HitController();
    hits->HitReceived().Add([](const Hit::HitData&) { throw InvalidOperationError("a broken view"); });
    Hit::HitData explosion;  // players cannot shoot themselves
    explosion.WeaponId = Inventory::WeaponId::Bomb;
    explosion.BoneHits.resize(1);
    explosion.BoneHits[0].Bone = BipedMap::Bone::Head;
    explosion.BoneHits[0].Damage = 1000;
    hits->Hit(explosion, nullptr);
    EXPECT_TRUE(RunUntil([&] { return !players->LocalPlayer(); }));
    Journal::TakeErrors();  // about the view, and about ragdolls, which don't exist here
}

// Modified clients must not be able to create a player whom nobody can hit.
TEST_F(PlayerLife, PlayersSpawnForEverybodyAndWithHealth) {
    Guest eve;
    LetIn(eve);
    Realtime::View* const body = eve.client.Instantiate("Tr_r1", start, {});
    ASSERT_TRUE(body);
    eve.client.Call(*body, "InstantiateViaServer", {100, 0, false, false, 0.0f}, false);
    ReceiveFrom(eve);
    const auto player = RoomService::Client().FindPlayer(eve.client.LocalPlayer()->ActorNumber());
    EXPECT_TRUE(PlayerPropertyKeys::IsDead(player))
        << "a spawn counted that players who join later would not receive";
    const auto& shooter = RoomService::Client().LocalPlayer();
    Game::PlayerProps::AddDamage(player, shooter, 50);  // in the previous life
    eve.client.Call(*body, "InstantiateViaServer", {0, 0, false, false, 0.0f}, true);
    ReceiveFrom(eve);
    EXPECT_FALSE(PlayerPropertyKeys::IsDead(player));
    EXPECT_EQ(Game::PlayerProps::GetDamage(player, shooter), 0);
}

// On a bad network, a player's first snapshots can overtake the call that starts the life.
TEST_F(PlayerLife, PlayersSpawnNormallyIfTheirSnapshotsArriveFirst) {
    Guest eve;
    LetIn(eve);
    Realtime::View* const body = eve.client.Instantiate("Tr_r1", start, {});
    ASSERT_TRUE(body);
    Spawn();
    ReceiveFrom(eve);
    const auto weapons = Inventory::WeaponryController::FindByView(body->ViewId());
    ASSERT_TRUE(weapons);
    const auto copy = weapons->GetComponent<PlayerController>();

    const Vector3 behindTheCamera = start + Vector3{0, 0, -20};
    float time = 0;
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil(eve, [&] {
            const auto snapshot = players->LocalPlayer()->CreateSnapshot();
            snapshot->Time = time += 1 / 60.f;
            snapshot->Movement->Position = behindTheCamera;
            snapshot->Movement->Velocity = {5, 0, 0};
            eve.object.said = {WriteMessage(*snapshot)};
            return condition();
        });
    };
    body->SetStreaming(true);
    const Ref<Transform> place = copy->CachedTransform();
    ASSERT_TRUE(play([&] { return Vector3::Distance(place->Position(), behindTheCamera) < 0.01f; }));
    Frame(2);

    eve.client.Call(*body, "InstantiateViaServer", {100, 0, false, true, 1.0f}, true);
    const int32_t number = eve.client.LocalPlayer()->ActorNumber();
    ASSERT_TRUE(play([&] { return players->ContainsPlayer(number); }));
    const auto character = copy->CharacterLodGroup();
    EXPECT_FALSE(character->CurrentRenderer()->IsEnabled()) << "a player behind the camera is drawn";
    const auto protectedLook = character->CurrentRenderer()->GetMaterial();
    EXPECT_TRUE(play([&] { return character->CurrentRenderer()->GetMaterial() != protectedLook; }))
        << "the protection is still shown after its end";

    EXPECT_EQ(copy->MovementController()->HorizontalSpeed(), 5);
    body->SetStreaming(false);
    EXPECT_TRUE(PlayUntil(eve, [&] { return copy->MovementController()->HorizontalSpeed() == 0; }))
        << "a disconnected player is heard running on the spot";
}

// Modified clients must not be able to heal their players by spawning again.
TEST_F(PlayerLife, PlayersCannotSpawnAgainInTheSameBody) {
    Guest eve, ben;
    LetIn(eve);
    Realtime::View* const body = eve.client.Instantiate("Tr_r1", start, {});
    ASSERT_TRUE(body);
    for (const int health : {60, 100}) {
        eve.client.Call(*body, "InstantiateViaServer", {health, 0, false, false, 0.0f}, true);
    }
    ReceiveFrom(eve);
    EXPECT_EQ(PlayerPropertyKeys::Health(RoomService::Players()[1]), 60);
    std::this_thread::sleep_for(std::chrono::milliseconds(250));  // refused calls are removed every 0.2 s
    Frame(2);
    DeliverTo(eve);
    LetIn(ben);
    ASSERT_TRUE(PlayUntil(ben, [&] { return ben.object.ViewId() != 0; }));
    DeliverTo(ben);
    EXPECT_EQ(ben.object.calls, 1) << "a player who joins later does not receive exactly one spawn";
}

TEST_F(PlayerLife, PlayersAreRepresentedByTheirArmsOrTheirCharacter) {
    Spawn(100, 0);
    const auto player = players->LocalPlayer();
    const auto character = player->BipedMap();
    EXPECT_EQ(player->ViewMode(), ViewMode::TPS);
    EXPECT_TRUE(character->GetTransform()->IsChildOf(player->GetTransform()));

    player->SwitchToFpsView();
    const auto arms = player->BipedMap();
    EXPECT_NE(arms, character);
    EXPECT_TRUE(arms->GetTransform()->IsChildOf(player->GetTransform()));
    EXPECT_FALSE(character->GetTransform()->IsChildOf(player->GetTransform()));
    EXPECT_FALSE(character->GetComponent<Animator>()->IsEnabled());

    const auto isShown = [&] {
        return arms->GetComponent<SkinnedMeshLodGroup>()->CurrentRenderer()->IsEnabled();
    };
    EXPECT_TRUE(isShown());
    player->SetCharacterVisible(false);
    player->OnOcclusionBecameInvisible();
    player->OnOcclusionBecameVisible();
    EXPECT_FALSE(isShown()) << "a hidden player reappeared from behind a wall";
}

TEST_F(PlayerLife, PlayersShareASkinOnlyWhenAllAreInUse) {
    EXPECT_EQ(players->GetModelIds(), (std::vector<std::string>{"Tr_r1", "Tr_r2", "Ct_g1"}));
    EXPECT_THROW(players->GetModelFactory(Team::None), InvalidOperationError);
    PlayerModelFactory& factory = players->GetModelFactory(Team::Tr);
    factory.GetFromPool("r1");
    for (int i = 0; i < 10; i++) EXPECT_EQ(factory.PickSkin(), "r2") << "a skin in use was picked";
    factory.GetFromPool("r2");
    EXPECT_TRUE(factory.GetFromPool(factory.PickSkin())) << "no further player was created";
}
