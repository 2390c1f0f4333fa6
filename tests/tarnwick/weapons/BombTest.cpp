#include <filesystem>

#include "engine/data/Files.h"
#include "engine/physics/BoxCollider.h"
#include "engine/runtime/Guid.h"
#include "engine/scene/Assets.h"
#include "tarnwick/game/defuse/DefuseStatisticsState.h"
#include "tarnwick/level/BombSite.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/sync/PlayerSnapshot.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/bomb/BombController.h"
#include "tarnwick/weapons/bomb/BombEventsListener.h"
#include "tarnwick/weapons/bomb/BombManager.h"
#include "tarnwick/weapons/bomb/DefuseKitController.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"
#include "tarnwick/weapons/gun/GunController.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Inventory;
using namespace Vornhelm::Tarnwick::Inventory::Bomb;
using Game::PlayerProps;
using Game::Team;
using Player::PlayerPropertyKeys;

namespace {

class Witness : public Component, public BombEventsListener {
    REFLECTED(Witness, Component)

  public:
    void OnPlantOutsideSite() override { Note("outside"); }
    void OnPlanting() override { Note("planting"); }
    void OnDefusing() override { Note("defusing"); }
    void OnBombPlanted(const RoomPlayer&, float) override { Note("planted"); }
    void OnBombBeep() override { beeps++; }
    void OnBombExploded(const RoomPlayer&) override { Note("exploded"); }
    void OnBombDefused(const RoomPlayer&, float secondsLeft) override {
        Note("defused");
        EXPECT_GT(secondsLeft, 0);
    }
    std::string Take() { return std::exchange(events, ""); }
    int beeps = 0;

  private:
    void Note(const std::string& what) {
        if (!events.ends_with(what + " ")) events += what + " ";
    }
    std::string events;
};
FIELDS(Witness)

/// Another player, who has a character and can send anything.
struct Rival : Guest {
    struct Body : Realtime::View {
        std::shared_ptr<Player::PlayerSnapshot> snapshot;
        void OnWriteStream(Realtime::List& values, const Realtime::MessageInfo&) override {
            snapshot->Time += 0.1f;
            values.emplace_back(WriteMessage(*snapshot));
        }
    };

    Realtime::View* Instantiate(const std::string& name, const Vector3& position,
                                const Quaternion& rotation) override {
        if (name == "BombManager") return &object;
        return isSpawning ? static_cast<Realtime::View*>(&body) : &others.emplace_back();
    }
    /// Spawns a character with the pose and the weapons of `model`.
    void Spawn(Team team, const Vector3& position, const Ref<Player::PlayerController>& model) {
        client.SetPlayerProperties(client.LocalPlayer(), {{PlayerProps::TeamKey, uint8_t(team)}});
        body.snapshot = model->CreateSnapshot();
        body.snapshot->Movement =
            std::make_shared<Player::Movement::MovementSnapshot>(*body.snapshot->Movement);
        body.snapshot->Movement->Position = position;
        isSpawning = true;
        client.Instantiate(team == Team::Ct ? "Ct_g1" : "Tr_r1", position, {});
        isSpawning = false;
        client.Call(body, "InstantiateViaServer", {100, 0, false, false, 0.0f}, true);
        body.SetStreaming(true);
    }
    template <class... Arguments>
    void Call(const char* method, const Arguments&... arguments) {
        client.Call(object, method, {arguments...}, true);
    }
    int32_t Id() const { return body.ViewId(); }

    Body body;
    bool isSpawning = false;
};

/// A bomb site on a plain. By default, only planting is faster than in a match.
class Bombs : public Player::PlayerTest {
  protected:
    explicit Bombs(float secondsToDetonation = 40, float secondsToDefuse = 6)
        : fuse(secondsToDetonation), kit(secondsToDefuse) {}
    void SetUp() override {
        UseQuickBomb();
        const auto ground = SceneObject::CreateWith<BoxCollider>("Ground");
        ground->GetTransform()->SetLocalScale({100, 1, 100});
        ground->GetTransform()->SetPosition({0, -0.5f, 0});
        const auto site = SceneObject::Create("Site");
        site->GetTransform()->SetPosition({siteMiddle, 1.5f, 0});
        site->GetTransform()->SetLocalScale({siteLength, 3, 8});
        site->AddComponent<BombSite>();
        PlayerTest::SetUp();
        pool->RegisterPrefab<WeaponDropManager>();
        pool->RegisterPrefab<BombManager>();
        RoomService::Client().SetMessageQueueRunning(true);
    }
    void TearDown() override {
        PlayerTest::TearDown();
        Assets::SetFolder("assets");
        std::filesystem::remove_all(folder);
    }
    void UseQuickBomb() {
        namespace fs = std::filesystem;
        fs::create_directories(folder / "Weapons");
        for (const auto* const part : {"", "Weapons"}) {
            for (const auto& entry : fs::directory_iterator(fs::absolute("assets") / part)) {
                const fs::path target = folder / part / entry.path().filename();
                if (!fs::exists(target)) fs::create_symlink(entry.path(), target);
            }
        }
        for (const auto& [file, from, to] :
             {std::tuple{"Bomb", "_plantDuration: 3.2", "_plantDuration: " + ToText(0.3f)},
              {"Bomb", "_detonationDuration: 40", "_detonationDuration: " + ToText(fuse)},
              {"DefuseKit", "_defuseDuration: 6", "_defuseDuration: " + ToText(kit)}}) {
            const fs::path path = folder / "Weapons" / (std::string(file) + ".yaml");
            const Bytes bytes = ReadFile(path).value();
            std::string text(bytes.begin(), bytes.end());
            ASSERT_NE(text.find(from), std::string::npos);
            text.replace(text.find(from), std::string(from).size(), to);
            WriteFile(path, text);
        }
        Assets::SetFolder(folder);
    }

    /// By default, the local player is a raider on the site, and the rival a guard next to it.
    void Begin(Team rivalTeam = Team::Ct, const Vector3& rivalPosition = {5, 0, 0}) {
        SceneObject::CreateWith<Witness>("starter")->StartRoutine(WeaponDropManager::PrepareDrops(
            WeaponResources::LoadParametersOfIds({WeaponId::Bomb, WeaponId::M4})));
        SceneObject::CreateWith<Witness>("starter")->StartRoutine(BombManager::InstantiationRoutine({}));
        manager = BombManager::Instance();
        manager->SetListener(witness);
        LetIn(rival);
        ASSERT_TRUE(PlayUntil(rival, [&] { return rival.object.ViewId() != 0; }));
        PlayerProps::SetTeam(RoomService::Client().LocalPlayer(), Team::Tr);
        Spawn();
        own = players->LocalPlayer()->WeaponryController();
        rival.Spawn(rivalTeam, rivalPosition, players->LocalPlayer());
        ASSERT_TRUE(PlayUntil(rival, [&] { return players->ContainsPlayer(2); }));
    }
    int32_t OwnId() const { return own->NetworkView()->ViewId(); }
    /// Waits until the game has received all events that it and the rival have sent so far.
    void Settle() {
        DeliverTo(rival);
        ReceiveFrom(rival);
    }
    void Plant() {
        manager->PlantBomb({1, 0, 1}, 90);
        ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsBombPlanted(); }));
    }
    void GetBomb() {
        manager->CreateBombForLocalCarrier();
        ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsLocalCarrier(); }));
    }

    /// Holds the fire button until the bomb is planted.
    void PlantByHand() {
        GetBomb();
        for (int i = 0; i < 200 && own->HasWeapon(WeaponId::Bomb); i++) {
            players->LocalPlayer()->ApplyInput({.Fire = true}, 0.02f);
            Frame();  // the hand moves
        }
        ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsBombPlanted(); }));
    }

    /// Lets the rival take the first weapon on the ground. Returns whether they carry the bomb afterwards.
    bool LetRivalTake(int32_t view) {
        WeaponTakeMessage message;
        message.TakerViewId = view;
        rival.client.Call(rival.others[0], "TakeViaServer", {WriteMessage(message)}, true);
        Settle();
        return manager->CarrierActorNumber() == 2;
    }

    const float fuse, kit;                 // seconds
    float siteMiddle = 0, siteLength = 8;  // metres along x
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    const Ref<Witness> witness = SceneObject::CreateWith<Witness>("Witness");
    Ref<BombManager> manager;
    Ref<WeaponryController> own;
    Rival rival;
};

/// The bomb explodes after 3 s and takes 1.5 s to defuse. A busy machine could not keep up with less.
class QuickBombs : public Bombs {
  protected:
    QuickBombs() : Bombs(3, 1.5f) {}
};

class BombsOnALargeSite : public Bombs {
  protected:
    BombsOnALargeSite() {
        siteMiddle = -18;
        siteLength = 40;
    }
};

/// The site ends next to the player's foot, so that the hand is outside.
class BombsAtTheEdge : public Bombs {
  protected:
    BombsAtTheEdge() { siteMiddle = start.x + 0.02f - siteLength / 2; }
};

}  // namespace

TEST_F(Bombs, OnlyOnePlayerGetsTheBomb) {
    Begin(Team::Tr);
    EXPECT_FALSE(manager->HasBomb());
    rival.Call("SetInitBomberIsMeViaServer", OwnId(), Vector3(), Vector3());
    Settle();
    EXPECT_FALSE(manager->HasBomb()) << "the bomb was claimed in another player's name";

    manager->CreateBombForLocalCarrier();
    rival.Call("SetInitBomberIsMeViaServer", rival.Id(), Vector3(), Vector3());
    Settle();
    EXPECT_TRUE(manager->HasBomb());
    EXPECT_EQ(own->HasWeapon(WeaponId::Bomb), manager->IsLocalCarrier());
    EXPECT_THROW(manager->CreateBombForLocalCarrier(), InvalidOperationError);

    manager->Clear();
    Settle();
    EXPECT_FALSE(manager->HasBomb());
    EXPECT_FALSE(own->HasWeapon(WeaponId::Bomb));
    rival.Call("SetInitBomberIsMeViaServer", rival.Id(), Vector3(), Vector3());
    Settle();
    EXPECT_EQ(manager->CarrierActorNumber(), 2);
    EXPECT_FALSE(own->HasWeapon(WeaponId::Bomb));
}

// The raiders have shot the last guard, so they need not wait for the explosion.
TEST_F(Bombs, ThePlantedBombIsRemovedForTheResults) {
    Begin();
    GetBomb();
    Plant();
    Game::Defuse::DefuseStatisticsState(1).CreateStateProperties();
    Settle();
    EXPECT_FALSE(manager->IsBombPlanted());
}

TEST_F(Bombs, HoldingTheFireButtonPlantsTheBombAndLettingGoDoesNot) {
    Begin(Team::Ct, {0, 0, 5});  // out of the local player's line of fire
    GetBomb();
    const auto play = [&](float seconds, bool fires) {
        Player::PlayerInputSnapshot input;
        input.Fire = fires;
        for (float time = 0; time < seconds; time += 0.02f) players->LocalPlayer()->ApplyInput(input, 0.02f);
    };
    const auto bomb = own->CurrentWeapon().As<BombController>();
    ASSERT_TRUE(bomb);
    own->SetWeaponById(WeaponId::G22, WeaponSetMode::OnlySet);
    play(0.5f, true);
    EXPECT_EQ(witness->Take(), "") << "planting began before the bomb was in the hand";
    play(0.3f, true);
    EXPECT_EQ(witness->Take(), "planting ");
    EXPECT_TRUE(bomb->IsInProgress());
    EXPECT_TRUE(bomb->BlocksMovement());
    play(0.1f, false);
    EXPECT_FALSE(bomb->IsInProgress());
    EXPECT_FALSE(bomb->BlocksMovement());
    for (int i = 0; i < 100 && own->HasWeapon(WeaponId::Bomb); i++) play(0.02f, true);
    EXPECT_FALSE(own->HasWeapon(WeaponId::Bomb));
    const auto gun = own->CurrentWeapon().As<Gun::GunController>();
    ASSERT_TRUE(gun);
    play(3, true);
    EXPECT_EQ(gun->MagazineAmmo(), 17) << "the press that planted the bomb fires the pistol";
    play(0.1f, false);
    play(0.1f, true);
    EXPECT_EQ(gun->MagazineAmmo(), 16);
    ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsBombPlanted(); }));
    EXPECT_NEAR(manager->GetPlantedBombPosition().y, 0.12f, 0.01f);
    EXPECT_EQ(manager->Planter(), RoomService::Client().LocalPlayer());
    EXPECT_FALSE(manager->IsLocalCarrier());
    EXPECT_TRUE(PlayUntil(rival, [&] { return witness->beeps > 0; }));
}

TEST_F(Bombs, PickingUpAWeaponDoesNotInterruptPlanting) {
    Begin(Team::Tr, {0, 0, 5});
    GetBomb();
    own->SetWeaponById(WeaponId::G22, WeaponSetMode::OnlySet);
    Player::PlayerInputSnapshot input;
    input.Fire = true;
    for (int i = 0; i < 100 && witness->Take() != "planting "; i++) {
        players->LocalPlayer()->ApplyInput(input, 0.02f);
    }
    WeaponDropMessage rifle;
    rifle.WeaponId = WeaponId::M4;
    rifle.Position = start;
    rifle.DropperViewId = rival.Id();
    rival.client.Call(rival.others[0], "DropImmediatelyViaServer", {WriteMessage(rifle)}, true);
    ASSERT_TRUE(PlayUntil(rival, [&] { return own->HasWeapon(WeaponId::M4); }));
    EXPECT_EQ(own->CurrentWeapon()->Id(), WeaponId::Bomb);
    for (int i = 0; i < 100 && own->HasWeapon(WeaponId::Bomb); i++) {
        players->LocalPlayer()->ApplyInput(input, 0.02f);
    }
    EXPECT_TRUE(PlayUntil(rival, [&] { return manager->IsBombPlanted(); }));
}

TEST_F(Bombs, ABombPlantedAtAWallStaysInFrontOfIt) {
    const auto wall = SceneObject::CreateWith<BoxCollider>("Wall");
    wall->SetSize({2, 4, 8});
    wall->GetTransform()->SetPosition(start + Vector3{1.4f, 2, 0});
    Begin(Team::Ct, {0, 0, 3});
    PlantByHand();
    EXPECT_LT(manager->GetPlantedBombPosition().x, start.x + 0.25f);
}

TEST_F(Bombs, ABombPlantedAtTheEdgeOfACrateStaysOnIt) {
    const float top = 1.3f;
    const auto crate = SceneObject::CreateWith<BoxCollider>("Crate");
    crate->SetSize({1, top, 1});
    crate->GetTransform()->SetPosition(start + Vector3{-0.65f, top / 2, 0});  // ends below the player's heels
    Begin(Team::Ct, {0, 0, 3});
    players->LocalPlayer()->CachedTransform()->SetPosition(start + Vector3::Up * top);
    PlantByHand();
    EXPECT_NEAR(manager->GetPlantedBombPosition().y, top + 0.12f, 0.01f);
    EXPECT_LT(manager->GetPlantedBombPosition().x, start.x - 0.3f) << "the bomb hangs over the edge";
}

TEST_F(QuickBombs, TheBombExplodesOnTimeAndKillsPlayersNearby) {
    Begin();
    GetBomb();
    Plant();
    EXPECT_EQ(witness->Take(), "planted ");
    EXPECT_THROW(manager->ExplosionTime(), InvalidOperationError);
    rival.Call("DoneViaServer", false, 0, 0.0f);
    rival.Call("DoneViaServer", true, 2, 1.0f);
    ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsFinished(); }));
    EXPECT_TRUE(manager->IsExploded());
    EXPECT_NEAR(manager->ExplosionTime() - manager->PlantTime(), fuse, 0.001);
    EXPECT_GE(RoomService::Client().ServerTime(), manager->ExplosionTime())
        << "the bomb exploded early, at the request of a player";
    EXPECT_TRUE(PlayUntil(rival, [&] { return !players->LocalPlayer(); }))
        << "a player survived beside the bomb";
    EXPECT_EQ(witness->Take(), "exploded ");
    Journal::TakeErrors();  // there are no ragdolls here
}

TEST_F(QuickBombs, PlayersFarFromTheExplosionSurvive) {
    Begin();
    GetBomb();
    Plant();
    players->LocalPlayer()->CachedTransform()->SetPosition({14, 0, 1});
    ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsFinished(); }));
    Settle();
    const int health = PlayerPropertyKeys::Health(RoomService::Client().LocalPlayer());
    EXPECT_TRUE(health > 0 && health < 100) << health;
}

TEST_F(Bombs, ImpossiblePlantsAreRefused) {
    Begin(Team::Tr, {30, 0, 0});
    const auto tries = [&](const char* why, const Vector3& place) {
        rival.Call("PlantBombViaServer", rival.Id(), place, 0.0f);
        Settle();
        EXPECT_FALSE(manager->IsBombPlanted()) << why;
    };
    rival.Call("SetInitBomberIsMeViaServer", rival.Id(), Vector3(), Vector3());
    tries("a player far from the site has planted the bomb", {1, 0, 0});
    rival.body.snapshot->Movement->Position = {4, 0, 0};
    ASSERT_TRUE(
        PlayUntil(rival, [&] { return players->FindPlayer(2)->CachedTransform()->Position().x < 5; }));
    tries("the bomb was planted outside of the site", {20, 0, 0});
    tries("the bomb was planted below the ground", {1, -9, 0});
    rival.client.SetPlayerProperties(rival.client.LocalPlayer(), {{PlayerProps::TeamKey, uint8_t(Team::Ct)}});
    tries("a guard has planted the bomb", {1, 0, 0});
    rival.client.SetPlayerProperties(rival.client.LocalPlayer(), {{PlayerProps::TeamKey, uint8_t(Team::Tr)}});
    rival.Call("PlantBombViaServer", rival.Id(), Vector3(1, 0, 0), 0.0f);
    Settle();
    EXPECT_TRUE(manager->IsBombPlanted());
    rival.Call("PlantBombViaServer", rival.Id(), Vector3(2, 0, 0), 0.0f);
    Settle();
    EXPECT_NEAR(manager->GetPlantedBombPosition().x, 1, 0.01f) << "the bomb was planted twice";
}

TEST_F(BombsOnALargeSite, TheBombCanBePlantedFarFromTheMiddle) {
    Begin(Team::Tr, {1, 0, 0});
    rival.Call("SetInitBomberIsMeViaServer", rival.Id(), Vector3(), Vector3());
    rival.Call("PlantBombViaServer", rival.Id(), Vector3(1, 0, 0), 0.0f);
    Settle();
    EXPECT_TRUE(manager->IsBombPlanted());
}

TEST_F(BombsAtTheEdge, PlayersInsideCanPlantEvenIfTheirHandIsOutside) {
    Begin();
    GetBomb();
    Player::PlayerInputSnapshot input;
    input.Fire = true;
    for (int i = 0; i < 100 && own->HasWeapon(WeaponId::Bomb); i++) {
        players->LocalPlayer()->ApplyInput(input, 0.02f);
    }
    EXPECT_EQ(witness->Take(), "planting ");
    EXPECT_TRUE(PlayUntil(rival, [&] { return manager->IsBombPlanted(); }));
}

TEST_F(Bombs, OnlyOnePlayerDefusesAtATime) {
    Begin();
    GetBomb();
    Plant();
    const auto sapper = [&] {
        Settle();
        return manager->IsLocalSapper() ? 1 : manager->DefuseStartTime() > 0 ? 2 : 0;
    };
    rival.Call("StartDefuseViaServer", OwnId(), -1, kit);
    EXPECT_EQ(sapper(), 0) << "a player defuses in another one's name";
    rival.Call("StartDefuseViaServer", rival.Id(), -1, 0.1f);
    EXPECT_EQ(sapper(), 0) << "a player defuses faster than the kit does";
    rival.Call("StartDefuseViaServer", rival.Id(), -1, 20.0f);
    EXPECT_EQ(sapper(), 0) << "a player who defuses very slowly keeps others from defusing";
    rival.client.SetPlayerProperties(rival.client.LocalPlayer(), {{PlayerProps::TeamKey, uint8_t(Team::Tr)}});
    rival.Call("StartDefuseViaServer", rival.Id(), -1, kit);
    EXPECT_EQ(sapper(), 0) << "a raider defuses";
    rival.client.SetPlayerProperties(rival.client.LocalPlayer(), {{PlayerProps::TeamKey, uint8_t(Team::Ct)}});

    // Both players want to defuse.
    rival.Call("StartDefuseViaServer", rival.Id(), -1, kit);
    Settle();
    manager->StartDefuse(10, kit);
    EXPECT_FALSE(manager->IsDefuseRequestPending())
        << "the player asked to defuse while somebody else was defusing";
    EXPECT_EQ(sapper(), 2);
    rival.Call("BreakDefuseViaServer", rival.Id());
    Settle();
    manager->StartDefuse(10, kit);
    EXPECT_TRUE(manager->IsDefuseRequestPending());
    rival.Call("StartDefuseViaServer", rival.Id(), OwnId(), kit);
    EXPECT_EQ(sapper(), 1);
    EXPECT_FALSE(manager->IsDefuseRequestPending());

    rival.Call("DoneViaServer", true, 2, 1.0f);
    ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsFinished(); }));
    EXPECT_TRUE(manager->IsDefused());
    EXPECT_EQ(manager->Defuser(), RoomService::Client().LocalPlayer());
    EXPECT_NEAR(manager->DefusedTime() - manager->DefuseStartTime(), kit, 0.001);
    EXPECT_FALSE(manager->CanDefuse(10));
    manager->Clear();
    Settle();
    EXPECT_FALSE(manager->IsDefused())
        << "the bomb still counts as defused: the Guards would win the next round";
}

TEST_F(Bombs, ATapDoesNotDefuse) {
    Begin();
    GetBomb();
    manager->PlantBomb(start, 90);
    ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsBombPlanted(); }));
    own->SetWeaponById(WeaponId::DefuseKit, WeaponSetMode::OnlySet);
    const auto play = [&](bool uses) {
        Player::PlayerInputSnapshot input;
        input.Use = uses;
        players->LocalPlayer()->ApplyInput(input, 0.02f);
    };
    PlayerProps::SetTeam(RoomService::Client().LocalPlayer(), Team::Ct);
    play(true);
    EXPECT_TRUE(manager->IsDefuseRequestPending());
    EXPECT_TRUE(PlayUntil(rival, [&] {
        play(false);
        return manager->DefuseStartTime() > 0 && !manager->IsLocalSapper();
    })) << "defusing continues after a tap";
}

TEST_F(Bombs, ADeadSapperIsReplaced) {
    Begin();
    GetBomb();
    Plant();
    rival.Call("StartDefuseViaServer", rival.Id(), -1, kit);
    Settle();
    PlayerPropertyKeys::SetHealth(RoomService::Client().FindPlayer(2), 0);
    manager->StartDefuse(10, kit);
    Settle();
    EXPECT_TRUE(manager->IsLocalSapper());
}

TEST_F(Bombs, TheBombFallsWhereItsCarrierWas) {
    Begin(Team::Tr, {20, 0, 0});
    rival.Call("SetInitBomberIsMeViaServer", rival.Id(), Vector3(), Vector3());
    Settle();
    EXPECT_EQ(manager->GetCarrierWeaponry()->CachedTransform()->Position().x, 20);
    rival.client.Disconnect();
    const auto drops = WeaponDropManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return !drops->ActiveDrops().empty(); }));
    EXPECT_EQ(manager->CarrierActorNumber(), 0);
    EXPECT_TRUE(manager->HasBomb());
    const auto bomb = drops->ActiveDrops()[0];
    EXPECT_NEAR(bomb->CachedTransform()->Position().x, 20, 1);

    drops->Take(bomb->DropId());
    ASSERT_TRUE(RunUntil([&] { return manager->IsLocalCarrier(); }));
    EXPECT_TRUE(own->HasWeapon(WeaponId::Bomb));
    players->LocalPlayer()->Die();
    ASSERT_TRUE(RunUntil([&] { return !drops->ActiveDrops().empty(); }));
    EXPECT_FALSE(manager->IsLocalCarrier());
}

TEST_F(Bombs, ABombWhoseCarrierDisappearsIsDropped) {
    Begin(Team::Tr, {30, 0, 0});
    GetBomb();
    own->DropSlot(own->CurrentSlot());
    const auto drops = WeaponDropManager::Instance();
    ASSERT_TRUE(PlayUntil(rival, [&] { return !drops->ActiveDrops().empty(); }));
    EXPECT_TRUE(LetRivalTake(rival.Id()));

    rival.client.Destroy(rival.body);
    EXPECT_TRUE(PlayUntil(rival, [&] { return !drops->ActiveDrops().empty(); }))
        << "the bomb disappeared with a carrier who did not die";
}

// The player finishes planting before the server confirms their death. The two calls can arrive in either
// order.
TEST_F(Bombs, ADeathWhilePlantingNeitherLosesNorDuplicatesTheBomb) {
    for (const bool isDeathFirst : {true, false}) {
        SCOPED_TRACE(isDeathFirst);
        if (!manager) {
            Begin();
        } else {
            manager->Clear();
            WeaponDropManager::Instance()->ClearAll();
            Settle();
            Spawn();
            own = players->LocalPlayer()->WeaponryController();
        }
        GetBomb();
        if (isDeathFirst) players->LocalPlayer()->Die();
        Player::PlayerInputSnapshot input;
        input.Fire = true;
        for (int i = 0; i < 200 && own->HasWeapon(WeaponId::Bomb); i++) {
            players->LocalPlayer()->ApplyInput(input, 0.02f);
        }
        if (!isDeathFirst) players->LocalPlayer()->Die();
        Settle();
        EXPECT_FALSE(players->LocalPlayer());
        EXPECT_TRUE(manager->IsBombPlanted());
        EXPECT_TRUE(WeaponDropManager::Instance()->ActiveDrops().empty());
    }
}

TEST_F(QuickBombs, OnlyTheTimesDecideBetweenDefusalAndExplosion) {
    Begin();
    for (const double early : {0.04, -0.04}) {  // seconds
        manager->Clear();
        Settle();
        if (!players->LocalPlayer()) Spawn();  // on a busy machine, the first bomb may have exploded
        GetBomb();
        Plant();
        const double explosion = manager->PlantTime() + fuse;
        ASSERT_TRUE(
            PlayUntil(rival, [&] { return RoomService::Client().ServerTime() >= explosion - kit - early; }));
        rival.Call("StartDefuseViaServer", rival.Id(), -1, kit);
        ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsFinished(); }));
        const double begin = manager->DefuseStartTime();  // an earlier attempt's, if this one was refused
        EXPECT_EQ(manager->IsDefused(), begin > manager->PlantTime() && begin + kit < explosion);
        ASSERT_TRUE(PlayUntil(rival, [&] { return manager->IsDefused() || !players->LocalPlayer(); }));
    }
    Journal::TakeErrors();  // there are no ragdolls here
}

namespace {

/// The game joins a room in which the rival is the master client.
class LateBombs : public QuickBombs {
  protected:
    void Enter() override {
        rival.client.Connect("127.0.0.1", server.Port(), "", Version);
        ASSERT_TRUE(PlayUntil(rival, [&] { return rival.client.IsConnected(); }));
        rival.client.CreateRoom("room", {}, {});
        ASSERT_TRUE(PlayUntil(rival, [&] { return rival.client.InRoom(); }));
        rival.client.InstantiateRoomObject("WeaponDropManager", {}, {}, 0, {uint8_t(WeaponId::Bomb)});
        rival.client.InstantiateRoomObject("BombManager", {}, {});
        const int32_t sapper = 1001;
        rival.Call("ClearViaServer");
        rival.Call("SetInitBomberIsMeViaServer", sapper, Vector3(), Vector3());
        rival.Call("PlantBombViaServer", sapper, Vector3(1, 0, 1), 0.0f);
        rival.Call("StartDefuseViaServer", sapper, -1, kit);
        Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
        const auto joining = RoomOperations::JoinRoom("room", {}, false);
        ASSERT_TRUE(PlayUntil(rival, [&] { return joining.IsCompleted(); }));
    }
    void Listen() {
        ASSERT_TRUE(PlayUntil(
            rival, [] { return BombManager::HasInstance() && !RoomService::Client().HasWaitingEvents(); }));
        manager = BombManager::Instance();
    }
};

}  // namespace

TEST_F(LateBombs, PlayersWhoJoinLaterGetTheBombsState) {
    Listen();
    ASSERT_TRUE(manager->IsBombPlanted());
    EXPECT_EQ(manager->Planter(), RoomService::Client().FindPlayer(1));
    EXPECT_GT(manager->DefuseStartTime(), 0);
    EXPECT_GT(RoomService::Client().ServerTime(), manager->PlantTime());
}

TEST_F(LateBombs, TheBombExplodesAfterTheMasterHasLeft) {
    Listen();
    rival.client.Disconnect();
    EXPECT_TRUE(RunUntil([&] { return manager->IsExploded(); }));
}

TEST_F(LateBombs, TheBombFallsWhenAMasterWhoCarriesItLeaves) {
    Listen();
    rival.client.SetPlayerProperties(rival.client.LocalPlayer(), {{PlayerProps::TeamKey, uint8_t(Team::Tr)}});
    rival.Call("ClearViaServer");
    rival.client.Call(*rival.client.Instantiate("Tr_r1", {5, 0, 0}, {}), "InstantiateViaServer",
                      {100, 0, false, false, 0.0f}, true);
    rival.Call("SetInitBomberIsMeViaServer", 1001, Vector3(5, 1, 0), Vector3());
    ASSERT_TRUE(PlayUntil(rival, [&] { return manager->CarrierActorNumber() == 1; }));
    rival.client.Disconnect();
    const auto drops = WeaponDropManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return !drops->ActiveDrops().empty(); }));
    EXPECT_NEAR(drops->ActiveDrops()[0]->CachedTransform()->Position().x, 5, 0.5f)
        << "the bomb did not fall where its carrier got it";
}
