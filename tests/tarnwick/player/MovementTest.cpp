#include "engine/drawing/Camera.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterCapsule.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/aim/AimController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/player/movement/MovementEventsListener.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using namespace Vornhelm::Tarnwick::Player::Movement;
using Game::Team;

namespace {

/// The local player, on a floor 60 m wide whose top is at a height of 0.
class OwnPlayer : public PlayerTest {
  protected:
    void SetUp() override {
        PlayerTest::SetUp();
        PutBox({0, -1, 0}, {60, 2, 60});
        BeginLife();
    }

    void BeginLife() {
        Spawn();
        player = players->LocalPlayer();
        movement = player->MovementController();
        player->NetworkView()->SetStreaming(false);  // or the network would take the player's events
    }
    static Ref<SceneObject> PutBox(const Vector3& position, const Vector3& size) {
        const auto box = SceneObject::CreateWith<BoxCollider>("Box");
        box->GetTransform()->SetPosition(position);
        box->SetSize(size);
        return box->GetObject();
    }

    void Play(float seconds, const PlayerInputSnapshot& input = {}) {
        for (int i = 0; i < int(seconds / frameLength + 0.5f); i++) {
            player->ApplyInput(input, frameLength);
            highest = std::max(highest, Position().y);
            Frame(1, frameLength);
        }
    }
    Vector3 Position() const { return player->CachedTransform()->Position(); }
    /// Returns the kinds of events since the last call.
    std::vector<MovementEventKind> TakeEvents() {
        std::vector<MovementEventKind> kinds;
        for (const auto& event : *movement->CreateSnapshot()->Events)
            kinds.push_back(MovementEventKind(event.Kind));
        return kinds;
    }

    Ref<PlayerController> player;
    Ref<MovementController> movement;
    float highest = 0;
    float frameLength = 1 / 60.f;
};

/// Records the jumps and landings of another player.
class Witness : public Component, public MovementEventsListener {
    REFLECTED(Witness, Component)

  public:
    void OnJumped() override { events += "jump "; }
    void OnLanded(float fallTime) override { events += fallTime > 1 ? "fall " : "land "; }
    std::string Take() { return std::exchange(events, ""); }

  private:
    std::string events;
};
FIELDS(Witness)

/// Another player, who is only known from snapshots.
class OtherPlayer : public GameTest {
  protected:
    void SetUp() override {
        const auto object = SceneObject::Create("Player");
        capsule = object->AddComponent<CharacterCapsule>();
        object->AddComponent<NetworkView>();
        object->AddComponent<PlayerController>();
        object->AddComponent<Animation::BodyAnimationController>();
        object->AddComponent<Vornhelm::Tarnwick::Player::Occlusion::PlayerOcclusionController>();
        witness = object->AddComponent<Witness>();
        movement = object->AddComponent<MovementController>();
        movement->OnReset();
        movement->OnBipedMapChanged(SceneObject::CreateWith<BipedMap>("Model", object->GetTransform()));
        movement->SetTeam(Team::Ct);
        Journal::TakeErrors();  // about curves without ids
    }

    using Events = std::shared_ptr<const MovementEvents>;
    static Events MakeEvents(std::initializer_list<std::pair<MovementEventKind, float>> list) {
        MovementEvents events;
        for (const auto& [kind, time] : list) {
            events.emplace_back();
            events.back().Kind = uint8_t(kind);
            events.back().Time = time;
        }
        return std::make_shared<MovementEvents>(std::move(events));
    }
    void Receive(float time, const Events& events = MakeEvents({}), const Vector3& position = {},
                 MovementStateId state = MovementStateId::Walk) {
        const auto snapshot = std::make_shared<MovementSnapshot>();
        snapshot->Time = time;
        snapshot->Events = events;
        snapshot->Position = position;
        snapshot->Velocity = {3, 5, 4};
        snapshot->State = state;
        movement->SetSnapshot(snapshot);
    }

    Ref<CharacterCapsule> capsule;
    Ref<MovementController> movement;
    Ref<Witness> witness;
};

}  // namespace

TEST_F(OwnPlayer, PlayersRunRelativeToWhereTheyLook) {
    Play(0.5f, {.MoveX = 1, .MoveY = 1});
    const Vector3 before = Position();
    Play(1, {.MoveX = 1, .MoveY = 1});
    const Vector3 way = Position() - before;
    EXPECT_NEAR(way.Length(), 5, 0.2f) << "the player does not run as fast diagonally as straight ahead";
    EXPECT_NEAR(way.x, -way.z, 0.1f) << "the player did not run ahead (along x) and to the right (against z)";
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Walk);
    EXPECT_NEAR(movement->HorizontalSpeed(), 5, 0.2f);

    Play(0.5f);
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Idle);
    EXPECT_NEAR(movement->HorizontalSpeed(), 0, 0.01f);
}

TEST_F(OwnPlayer, TheLowerFootStandsFirmForAThirdOfTheTime) {
    const struct {
        const char* how;
        PlayerInputSnapshot input;
    } cases[] = {{"forward", {.MoveY = 1}},
                 {"back", {.MoveY = -1}},
                 {"aside", {.MoveX = 1}},
                 {"crouching", {.MoveY = 1, .Crouch = true}}};
    using Bone = BipedMap::Bone;
    const auto places = [&] {
        const auto body = player->BipedMap();
        return std::array{body->GetBone(Bone::LeftFoot)->Position(),
                          body->GetBone(Bone::RightFoot)->Position()};
    };
    for (const auto& [how, input] : cases) {
        Play(1, input);
        int firmFrames = 0;
        for (int i = 0; i < 60; i++) {
            Camera::Main()->GetTransform()->SetPosition(Position() + Vector3{0, 1, -5});
            const auto before = places();
            Play(1 / 60.f, input);
            const auto after = places();
            const size_t lower = after[0].y < after[1].y ? 0 : 1;
            Vector3 slide = after[lower] - before[lower];
            slide.y = 0;
            if (slide.Length() * 60 < 1) firmFrames++;
        }
        EXPECT_GT(firmFrames, 20) << how;
    }
}

TEST_F(OwnPlayer, PlayersJumpAMetreHighAndLand) {
    Play(0.2f);
    TakeEvents();
    Play(1 / 60.f, {.Jump = true});
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Jump);
    Play(1.5f);
    EXPECT_NEAR(highest, 1, 0.1f);
    EXPECT_NEAR(Position().y, 0, 0.01f);
    EXPECT_EQ(TakeEvents(), (std::vector{MovementEventKind::Jumped, MovementEventKind::Landed}));
    EXPECT_TRUE(TakeEvents().empty());
}

TEST_F(OwnPlayer, JumpsAreAsHighOnASlowDevice) {
    frameLength = 1 / 20.f;
    Play(0.2f);
    Play(frameLength, {.Jump = true});
    Play(1.5f);
    EXPECT_NEAR(highest, 1, 0.1f);
}

TEST_F(OwnPlayer, PlayersDoNotStickToACeilingThatStopsTheirJump) {
    PutBox({3, 3.2f, 0}, {4, 2, 4});  // its underside is 2.2 m high
    for (const float rate : {20.f, 60.f, 240.f}) {
        frameLength = 1 / rate;
        Play(0.5f);
        Play(frameLength, {.Jump = true});
        Play(0.4f);
        EXPECT_NEAR(Position().y, 0, 0.01f) << rate << " frames a second";
    }
}

TEST_F(OwnPlayer, JumpsReachTheSameBoxesOnEachDevice) {
    const auto getsOnto = [&](float height) {
        for (const float before : {1.f, 0.8f, 0.6f}) {  // metres from the box to where the player jumps
            const auto box = PutBox({10, height / 2, 0}, {4, height, 4});
            player->CachedTransform()->SetPosition({4, 0, 0});
            movement->SetTeam(Team::Tr);
            while (Position().x < 8 - before) Play(frameLength, {.MoveY = 1});
            Play(frameLength, {.MoveY = 1, .Jump = true});
            Play(1.2f, {.MoveY = 1});
            const bool isOnTop = Position().y > height - 0.05f;
            Destroy(box);
            Play(frameLength);
            if (isOnTop) return true;
        }
        return false;
    };
    for (const float rate : {20.f, 60.f, 120.f}) {
        frameLength = 1 / rate;
        EXPECT_TRUE(getsOnto(1.1f)) << "players cannot jump onto a box 1.1 m high, at " << rate
                                    << " frames a second";
        EXPECT_FALSE(getsOnto(1.3f)) << rate << " frames a second";
    }
}

TEST_F(OwnPlayer, PlayersCanStillJumpJustBeyondAnEdgeOnEachDevice) {
    PutBox({0, 1.5f, 0}, {10, 3, 10});
    for (const float rate : {20.f, 60.f, 240.f}) {
        frameLength = 1 / rate;
        player->CachedTransform()->SetPosition({1, 3, 0});
        movement->SetTeam(Team::Tr);
        highest = 0;
        while (Position().x < 5.2f) Play(frameLength, {.MoveY = 1});
        Play(frameLength, {.MoveY = 1, .Jump = true});
        Play(0.5f, {.MoveY = 1});
        EXPECT_GT(highest, 3.8f) << rate << " frames a second";
    }
}

TEST_F(OwnPlayer, PlayersCanJumpInTheFrameInWhichTheyComeToRest) {
    Play(0.5f, {.MoveY = 1});
    while (movement->HorizontalSpeed() >= 0.1f) Play(1 / 60.f);
    ASSERT_EQ(movement->GetCurrentState(), MovementStateId::Walk);
    Play(1 / 60.f, {.Jump = true});
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Jump);
}

TEST_F(OwnPlayer, PlayersCrouchBelowWhatStopsThemUpright) {
    PutBox({6, 2.4f, 0}, {2, 2, 4});  // its underside is 1.4 m high
    Play(1.5f, {.MoveY = 1});
    EXPECT_LT(Position().x, 5);
    TakeEvents();
    while (Position().x < 4.82f) Play(1 / 60.f, {.MoveY = 1, .Crouch = true});
    Play(0.3f);
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Crouch)
        << "the player stood up with the side of the head in the box";
    Play(0.8f, {.MoveY = 1, .Crouch = true});
    Play(0.3f);
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Crouch) << "the player stood up below the box";
    Play(1 / 60.f, {.Jump = true});
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Crouch) << "the player jumped below the box";
    Play(1.7f, {.MoveY = 1, .Crouch = true});
    EXPECT_GT(Position().x, 7.2f);
    EXPECT_EQ(TakeEvents(), std::vector{MovementEventKind::Crouched});
    Play(0.2f, {.MoveY = 1});
    EXPECT_EQ(TakeEvents(), std::vector{MovementEventKind::StoodUp});
    // A player who jumps and crouches at the same time crouches.
    Play(1 / 60.f, {.MoveY = 1, .Crouch = true, .Jump = true});
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Crouch);
}

TEST_F(OwnPlayer, BeingPushedInTheAirAddsNoSpeed) {
    Play(0.5f, {.MoveY = 1});
    Play(1 / 60.f, {.MoveY = 1, .Jump = true});
    const float before = Position().x;
    movement->Math().positionBefore = Position() - Vector3{0.3f, 0, 0};  // pushed out of a rock's edge
    Play(0.5f, {.MoveY = 1});
    EXPECT_NEAR(Position().x, before + 2.5f, 0.2f);
}

TEST_F(OwnPlayer, FallsFromAStepTakeTheSameTimeOnEachDevice) {
    const auto heightAfter = [&](float seconds) {
        player->CachedTransform()->SetPosition({0, 0.9f, 0});  // low enough to count as a step
        movement->SetTeam(Team::Tr);
        Play(seconds);
        return Position().y;
    };
    for (const float rate : {20.f, 60.f, 120.f}) {
        frameLength = 1 / rate;
        EXPECT_NEAR(heightAfter(0.3f), 0.9f - 10 * 0.3f * 0.3f / 2, 0.01f) << rate << " frames a second";
    }
}

TEST_F(OwnPlayer, PlayersWithHeavyWeaponsDoNotFloatDown) {
    const auto fall = [&](float factor) {
        player->CachedTransform()->SetPosition({0, 0.9f, 0});  // low enough to count as a step
        movement->SetTeam(Team::Tr);
        movement->Math().weaponSpeedFactor = factor;
        int steps = 0;
        for (; Position().y > 0.01f && steps < 200; steps++) Play(1 / 60.f);
        return steps;
    };
    EXPECT_LE(fall(0.6f), fall(1) * 1.5f);
}

TEST_F(OwnPlayer, PlayersWhoFallOffTheLevelDie) {
    player->CachedTransform()->SetPosition({40, 0, 0});
    movement->SetTeam(Team::Tr);
    EXPECT_TRUE(RunUntil([&] {
        if (players->LocalPlayer()) Play(1 / 60.f);
        return !players->LocalPlayer();
    }));
}

TEST_F(OwnPlayer, PlayersWhoJumpBelowACeilingDoNotSeeAboveIt) {
    PutBox({3, 3.4f, 0}, {4, 2, 4});  // its underside is 2.4 m high
    for (const bool crouches : {false, true}) {
        Play(0.5f, {.Crouch = crouches});
        for (int i = 0; i < 60; i++) {
            Play(1 / 60.f, {.Crouch = crouches, .Jump = true});
            ASSERT_LT(player->MainCameraHolder()->Position().y, 2.4f) << (crouches ? "crouched" : "upright");
        }
    }
}

TEST_F(OwnPlayer, PlayersWhoLookFarToTheSideTurnOnTheSpot) {
    Play(0.2f);
    const auto model = player->BipedMap()->GetTransform();
    const float yaw = model->EulerAngles().y;
    Play(1 / 60.f, {.Look = {0, 50}});
    Play(1);
    EXPECT_NEAR(model->EulerAngles().y, yaw, 0.1f);
    Play(1 / 60.f, {.Look = {0, 50}});
    Play(1);
    EXPECT_NEAR(model->EulerAngles().y, yaw + 100, 0.5f);
}

TEST_F(OwnPlayer, PlayersLookUpAndDownWithinLimits) {
    const auto eyes = player->MainCameraHolder();
    EXPECT_NEAR(eyes->Forward().x, 1, 0.001f) << "the player did not spawn looking along x";
    Play(1 / 60.f, {.Look = {70, 0}});
    Play(1 / 60.f, {.Look = {30, 0}});
    EXPECT_NEAR(eyes->Forward().y, std::sin(80 * DegreesToRadians), 0.001f);
    Play(1 / 60.f, {.Look = {-80, -100}});
    EXPECT_NEAR(eyes->Forward().z, std::cos(-10 * DegreesToRadians), 0.001f);

    const float height = eyes->Position().y;
    Play(1, {.Crouch = true});
    EXPECT_NEAR(eyes->Position().y, height - 0.5f, 0.01f);

    player->DestroyPlayer();
    BeginLife();
    EXPECT_NEAR(player->MainCameraHolder()->Forward().x, 1, 0.001f)
        << "the new life begins with the aim of the last one";
    EXPECT_NEAR(player->MainCameraHolder()->Position().y, height, 0.01f);
}

TEST_F(OwnPlayer, TheSpineBendsToWhereThePlayerLooks) {
    using Bone = BipedMap::Bone;
    const auto aim = player->AimController();
    const auto eyes = player->MainCameraHolder();
    for (const Vector2 look : {Vector2{0, 0}, {40, 0}, {-70, 40}, {20, -90}}) {
        player->ApplyInput({.Look = look}, 1 / 60.f);
        aim->OnAnimatorLateFrame();
        const auto spine = player->BipedMap()->GetBone(Bone::Spine2);
        const auto pose = aim->CreateSnapshot()->State.DirectorPose;
        const Quaternion weapon = spine->Rotation() * Quaternion::Euler(pose.EulerAngles);
        EXPECT_LT(Quaternion::Angle(weapon, eyes->Rotation()), 0.5f) << look;
        const auto head = player->BipedMap()->GetBone(Bone::Head);
        EXPECT_LT(Quaternion::Angle(head->Rotation(), eyes->Rotation()), 0.5f) << look;
        EXPECT_TRUE(aim->IsThirdPersonPoseAt(player->SimulationTime()));
        EXPECT_FALSE(aim->IsFirstPersonPoseAt(player->SimulationTime()));
    }

    player->SwitchToFpsView();
    player->ApplyInput({}, 1 / 60.f);
    EXPECT_FALSE(aim->IsFirstPersonPoseAt(player->SimulationTime()));
    aim->OnAnimatorLateFrame();
    EXPECT_TRUE(aim->IsFirstPersonPoseAt(player->SimulationTime()));
    const auto spine = player->BipedMap()->GetBone(Bone::Spine2);
    EXPECT_LT(Quaternion::Angle(spine->Rotation(), eyes->Rotation()), 0.1f);
}

TEST_F(OtherPlayer, PlayersAreWhereTheirSnapshotsPlaceThem) {
    Receive(1, MakeEvents({}), {1, 2, 3}, MovementStateId::Idle);
    EXPECT_EQ(movement->GetTransform()->Position(), Vector3(1, 2, 3));
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Idle);
    EXPECT_EQ(movement->HorizontalSpeed(), 5);

    Receive(2, MakeEvents({}), {1, std::nanf(""), 3});
    EXPECT_EQ(movement->GetTransform()->Position(), Vector3(1, 2, 3));
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    Receive(3, MakeEvents({}), {}, MovementStateId(77));
    EXPECT_EQ(movement->GetCurrentState(), MovementStateId::Idle);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(OtherPlayer, EventsAreReplayedWhenTheirTimeHasCome) {
    using enum MovementEventKind;
    const auto events = MakeEvents({{Jumped, 9}, {Jumped, 10}, {Landed, 10.1f}, {Jumped, 10.2f}});
    Receive(10.05f, events);
    EXPECT_EQ(witness->Take(), "jump ") << "an event from more than half a second ago was replayed";
    Receive(10.1f, events);
    EXPECT_EQ(witness->Take(), "land ");
    Receive(10.15f, events);
    EXPECT_EQ(witness->Take(), "");
    Receive(10.2f, events);
    EXPECT_EQ(witness->Take(), "jump ");

    for (int i = 0; i < 100; i++) Receive(11, MakeEvents({}), {}, MovementStateId::Crouch);
    EXPECT_TRUE(movement->CreateSnapshot()->Events->empty())
        << "this client reports the events of another player";
}
