#include "engine/audio/AudioSystem.h"
#include "engine/drawing/Camera.h"
#include "engine/physics/BoxCollider.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/effects/MuzzleFlashEmitter.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitCaster.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/hit/PlayerHitbox.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/sync/PlayerSnapshot.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/gun/GunController.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Inventory;
using namespace Vornhelm::Tarnwick::Player::Hit;
using Gun::GunController;

namespace {

/// Another player, who copies the local player in a different place.
struct Mirror : Guest {
    struct Body : Realtime::View {
        Vector3 place;
        bool isNetworkBad = false;  // every third snapshot is lost
        int snapshots = 0;
        void OnWriteStream(Realtime::List& values, const Realtime::MessageInfo&) override {
            const auto snapshot = Player::PlayerManager::Instance()->LocalPlayer()->CreateSnapshot();
            snapshot->Movement->Position = place;
            if (++snapshots % 3 || !isNetworkBad) values.emplace_back(WriteMessage(*snapshot));
        }
        int hits = 0;  // on this body
        void OnCall(const std::string& method, const Realtime::List&, const Realtime::MessageInfo&) override {
            hits += method == "HitViaServer";
        }
    };
    Realtime::View* Instantiate(const std::string&, const Vector3&, const Quaternion&) override {
        return &bodies.emplace_back();
    }
    std::deque<Body> bodies;  // of all players; this player's own is last until another one spawns
};

/// The local player looks along x, at another one.
class Shots : public Player::PlayerTest {
  protected:
    void SetUp() override {
        PlayerTest::SetUp();
        Camera::Main()->GetTransform()->SetPosition(start + Vector3{3, 1, -9});  // sees both
        PutBox({0, -1, 0}, {60, 2, 60}, SurfaceType::Ground);
        Spawn();
        own = players->LocalPlayer();
        own->WeaponryController()->SetWeaponById(WeaponId::M4, WeaponSetMode::SetAndTake);
        own->NetworkView()->SetStreaming(false);  // the guest sends this player's snapshots instead
        LetIn(guest);
        Realtime::View& body = *guest.client.Instantiate("Ct_g1", start, {});
        PutOther(6);
        body.SetStreaming(true);
        guest.client.Call(body, "InstantiateViaServer", {100, 100, true, false, 0.0f}, true);
        ASSERT_TRUE(PlayUntil(guest, [&] {
            own->ApplyInput({}, 1 / 60.f);
            other = players->FindPlayer(guest.client.LocalPlayer()->ActorNumber());
            return bool(other);
        }));
        Play(0.5f);
    }

    /// Places the other player this many metres in front of the local one.
    void PutOther(float distance) { guest.bodies.back().place = start + Vector3{distance, 0, 0}; }
    /// Does the same, and waits until the other player is seen there.
    void MoveOther(float distance) {
        PutOther(distance);
        const auto isThere = [&] {
            return Vector3::Distance(other->CachedTransform()->Position(), guest.bodies.back().place) <
                   0.001f;
        };
        for (int i = 0; i < 600 && !isThere(); i++) Play(0.05f);
        EXPECT_TRUE(isThere());
        Play(0.2f);
    }
    void Play(float seconds, const Player::PlayerInputSnapshot& input = {}) {
        for (int i = 0; i < int(seconds * 60 + 0.5f); i++) {
            own->ApplyInput(input, 1 / 60.f);
            guest.client.Update();
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
    }

    static Ref<SceneObject> PutBox(const Vector3& position, const Vector3& size, SurfaceType surface) {
        const auto box = SceneObject::CreateWith<BoxCollider>("Box");
        box->GetTransform()->SetPosition(position);
        box->SetSize(size);
        const auto shape = SceneObject::CreateWith<BoxCollider>("Surface", box->GetTransform());
        shape->SetSize(size);
        shape->GetObject()->SetLayer(GameLayers::ShotSurface);
        shape->GetObject()->SetTag(SurfaceTypes::TagOf(surface));
        return box->GetObject();
    }

    Ref<Player::PlayerController> own, other;
    Mirror guest;
};

}  // namespace

TEST_F(Shots, WallsReduceTheDamageOfShots) {
    const auto gun = WeaponResources::LoadParameters(WeaponId::M4).As<Gun::GunParameters>();
    const DamageModel model(float(gun->PenetrationPower()), gun->ArmorPenetration(), gun->Impulse(),
                            gun->Damage());
    // A hit in the chest does 32 damage, and the bullet has a penetration power of 90.
    const struct {
        const char* what;
        float distance;  // of the other player
        SurfaceType surface;
        float from, to;  // where the wall begins and ends
        int damage;
    } cases[] = {{"nothing between them", 6, SurfaceType::Glass, 0, 0, 32},
                 {"at arm's length", 0.45f, SurfaceType::Glass, 0, 0, 32},
                 {"through a pane", 6, SurfaceType::Glass, 3, 3.01f, 30},
                 {"through thin wood", 6, SurfaceType::ThinWood, 3, 3.05f, 26},
                 {"through a plank", 6, SurfaceType::Wood, 3, 3.06f, 21},
                 {"behind a box", 6, SurfaceType::Wood, 3, 4, 0},
                 {"behind a wall", 6, SurfaceType::Concrete, 3, 3.2f, 0},
                 {"leaning on the wall's far side", 6, SurfaceType::Concrete, 5.5f, 5.7f, 0}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        MoveOther(one.distance);
        Ref<SceneObject> wall;
        if (one.to > 0) {
            const float middle = (one.from + one.to) / 2;
            wall = PutBox(start + Vector3{middle, 1.5f, 0}, {one.to - one.from, 3, 4}, one.surface);
        }
        Frame();
        const Vector3 eyes = own->MainCameraHolder()->Position();
        const Vector3 chest = other->BipedMap()->GetBone(Player::BipedMap::Bone::Spine2)->Position();
        const HitCastResult result = HitCaster::CastHit(eyes, chest - eyes, model);
        const auto* const hits = result.BoneHits.Find(other->HitController());
        EXPECT_EQ(hits ? hits->front().Damage : 0, one.damage);
        if (hits) {
            EXPECT_EQ(hits->size(), 1u);
            EXPECT_EQ(hits->front().Penetrated, bool(wall));
        }
        if (wall) {
            Destroy(wall);
            Frame();
        }
    }
    const auto chest =
        other->BipedMap()->GetBone(Player::BipedMap::Bone::Spine2)->GetComponent<PlayerHitbox>();
    EXPECT_EQ(model.GetDamage(*chest, {}, 100), 25) << "the damage from 100 m is wrong";
}

/// The other player's gun shows what the local player fires, each shot once.
TEST_F(Shots, OtherPlayersShotsAreSeenOnce) {
    const auto gun = own->WeaponryController()->CurrentWeapon().As<GunController>();
    const auto copy = other->WeaponryController()->CurrentWeapon().As<GunController>();
    ASSERT_TRUE(copy);
    ASSERT_EQ(copy->Id(), WeaponId::M4);
    Play(1.5f);
    guest.bodies.back().isNetworkBad = true;
    Play(0.7f, {.Fire = true});
    for (int i = 0; i < 600 && copy->ShotCount() < gun->ShotCount(); i++) Play(0.05f);
    guest.bodies.back().isNetworkBad = false;
    Play(0.2f);
    EXPECT_GT(gun->ShotCount(), 5);
    EXPECT_EQ(copy->ShotCount(), gun->ShotCount());
    EXPECT_EQ(copy->MagazineAmmo(), gun->MagazineAmmo());

    for (int i = 0; i < 20; i++) {  // no frames while the player fires
        own->ApplyInput({.Fire = i < 15}, 1 / 60.f);
        guest.client.Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
    Frame(1, 20 / 60.f);
    Play(1);
    EXPECT_EQ(copy->ShotCount(), gun->ShotCount());

    for (const int frames : {1, 2, 3}) {  // from the shot until the player draws the knife
        own->ApplyInput({.Fire = true}, 1 / 60.f);
        Play(float(frames) / 60);
        own->ApplyInput({.WeaponSlot = WeaponIdExtension::KnifeSlot}, 1 / 60.f);
        Play(0.5f);
        EXPECT_EQ(copy->ShotCount(), gun->ShotCount()) << frames;
        own->ApplyInput({.WeaponSlot = WeaponIdExtension::PrimarySlot}, 1 / 60.f);
        Play(1);
    }
    own->ApplyInput({.Fire = true}, 1 / 60.f);
    own->WeaponryController()->SetWeaponById(WeaponId::M16, WeaponSetMode::SetAndTake);
    Play(0.5f);
    EXPECT_EQ(copy->ShotCount(), gun->ShotCount()) << "the last shot of a gun that was replaced was not seen";
}

TEST_F(Shots, TheLastShotOfADyingPlayerIsSeenAndHeard) {
    const auto flashes = Effects::MuzzleFlashEmitter::Instance();
    flashes->Setup();
    own->WeaponryController()->SetWeaponById(WeaponId::AWM, WeaponSetMode::SetAndTake);
    Play(3);
    own->ApplyInput({.Fire = true}, 1 / 60.f);
    Play(0.15f);
    guest.client.Destroy(guest.bodies.back());
    Play(0.5f);
    EXPECT_EQ(
        std::ranges::count(AudioSystem::Current().Records(), "Guns/AWMOther", &AudioSystem::Record::sound), 2)
        << "the shots of both players were not each heard once";
    EXPECT_TRUE(std::ranges::any_of(flashes->GetTransform()->Children(), [&](const Ref<Transform>& flash) {
        return Vector3::Distance(flash->Position(), guest.bodies.back().place + Vector3{0, 1.5f, 0}) < 1.5f;
    })) << "the flash is not where the player stood";
}

TEST_F(Shots, ReloadingIsHeardEvenBehindTheListener) {
    Play(1.5f);
    Play(0.2f, {.Fire = true});
    guest.bodies.back().place = Camera::Main()->GetTransform()->Position() - Vector3{0, 1, 9};
    Play(1);
    ASSERT_FALSE(other->OcclusionController()->IsVisible());
    AudioSystem::Current().ClearRecords();
    Play(0.1f, {.Reload = true});
    const auto heard = [] {
        const auto& records = AudioSystem::Current().Records();
        return std::ranges::count(records, std::string("Weapons/MagazineIn"), &AudioSystem::Record::sound);
    };
    for (int i = 0; i < 200 && heard() < 2; i++) Play(0.05f);
    EXPECT_EQ(heard(), 2) << "the reloads of both players were not each heard once";
}

TEST_F(Shots, ABurstEndsWhenItsPlayerStopsSending) {
    Play(1.5f);
    Play(0.4f, {.Fire = true});
    own->WeaponryController()->CurrentWeapon().As<GunController>()->Put();
    float loudest = 0;
    for (int i = 0; i < 240; i++) {  // the other player sends nothing
        Frame();
        std::vector<float> samples(2 * Mixer::Frequency / 60);
        AudioSystem::Current().GetMixer().Render(samples);
        if (i > 180) loudest = std::max(loudest, std::ranges::max(samples));
    }
    EXPECT_LT(loudest, 0.01f);
}

/// Stored hits would add up until the room kicks the player who has fired.
TEST_F(Shots, HitsThatDoNotCountAreNotKeptForLateJoiners) {
    for (Realtime::Client* const client : {&guest.client, &RoomService::Client()}) {
        client->SetPlayerProperties(client->LocalPlayer(), {{"team", Game::Team::Tr}});
    }
    HitData hit;
    hit.WeaponId = WeaponId::M4;
    hit.BoneHits.resize(1);
    hit.BoneHits[0].Bone = Player::BipedMap::Bone::Spine2;
    const Realtime::View* const body = guest.client.FindView(own->NetworkView()->ViewId());
    ASSERT_TRUE(body);
    for (int i = 0; i < 5; i++) guest.client.Call(*body, "HitViaServer", {WriteMessage(hit)}, true);
    ReceiveFrom(guest);
    EXPECT_EQ(own->Health(), 100);
    Play(0.5f);  // they are removed a few times per second
    DeliverTo(guest);

    Mirror late;
    LetIn(late);
    ASSERT_TRUE(PlayUntil(late, [&] { return late.bodies.size() > 1; }));
    for (const Mirror::Body& seen : late.bodies) EXPECT_EQ(seen.hits, 0);
}

/// If other hits counted, a player could be dead for some players but alive for those who join later.
TEST_F(Shots, HitsOnlyCountIfLateJoinersReceiveThem) {
    guest.client.SetPlayerProperties(guest.client.LocalPlayer(), {{"team", Game::Team::Ct}});
    HitData hit;
    hit.WeaponId = WeaponId::M4;
    hit.BoneHits.resize(1);
    hit.BoneHits[0].Bone = Player::BipedMap::Bone::Spine2;
    hit.BoneHits[0].Damage = 10;
    hit.BoneHits[0].ArmorPenetration = 100;
    const Realtime::View* const body = guest.client.FindView(own->NetworkView()->ViewId());
    ASSERT_TRUE(body);
    for (const bool isBuffered : {false, true}) {
        guest.client.Call(*body, "HitViaServer", {WriteMessage(hit)}, isBuffered);
        ReceiveFrom(guest);
        EXPECT_EQ(own->Health() < 100, isBuffered);
    }
}

TEST_F(Shots, AKnifeReachesAsFarAsAnArm) {
    own->AttachMainCamera(Camera::Main());
    own->WeaponryController()->SelectSlot(WeaponIdExtension::KnifeSlot);
    int hits = 0;
    own->HitController()->HitGiven().Add(
        {own.Get(), [&](const Ref<Player::PlayerController>& victim) { hits += victim == other; }});
    for (const auto& [distance, reaches] : {std::pair(0.3f, true), {0.9f, true}, {2.0f, false}}) {
        MoveOther(distance);
        hits = 0;
        Play(1, {.Fire = true});
        EXPECT_EQ(hits > 0, reaches) << "from " << distance << " m";
    }

    MoveOther(0.9f);
    Mirror third;
    LetIn(third);
    Realtime::View& body = *third.client.Instantiate("Tr_r2", start, {});
    body.SetStreaming(true);
    third.client.Call(body, "InstantiateViaServer", {100, 100, true, false, 0.0f}, true);
    const struct {
        const char* where;
        Vector3 place;
        Game::Team team;  // the third player's, and the local one's
    } cases[] = {{"behind the victim", {1, 0, 0}, Game::Team::None},
                 {"in front of the victim, but out of the way", {0.5f, 0, 0.48f}, Game::Team::None},
                 {"in front of the victim, but on the local player's team", {0.5f, 0, 0.2f}, Game::Team::Tr}};
    Player::PlayerPropertyKeys::SetHealth(other->RoomPlayer(), 1000);  // to survive stabs in the back
    EXPECT_TRUE(HitboxDamageModel::IsFromBehind(*other->CachedTransform(), {1, 0, 0}));
    for (const auto& one : cases) {
        for (Realtime::Client* const client : {&third.client, &RoomService::Client()}) {
            client->SetPlayerProperties(client->LocalPlayer(), {{"team", one.team}});
        }
        third.bodies.back().place = start + one.place;
        ASSERT_TRUE(PlayUntil(third, [&] {
            own->ApplyInput({}, 1 / 60.f);
            const auto seen = players->FindPlayer(third.client.LocalPlayer()->ActorNumber());
            return seen && Vector3::Distance(seen->CachedTransform()->Position(), start + one.place) < 0.001f;
        }));
        hits = 0;
        Play(0.6f, {.Fire = true});
        EXPECT_GT(hits, 0) << "while somebody stands " << one.where;
    }
}
