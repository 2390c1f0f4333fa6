#include "engine/audio/AudioSystem.h"
#include "engine/physics/BoxCollider.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerSoundController.h"
#include "tarnwick/player/camera/MainCamera.h"
#include "tarnwick/player/hit/HitRecord.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;

namespace {

class PlayerSound : public PlayerTest {
  protected:
    void SetUp() override {
        PlayerTest::SetUp();
        const auto floor = SceneObject::CreateWith<BoxCollider>("Floor");
        floor->SetSize({20, 1, 20});
        floor->GetTransform()->SetPosition(start - Vector3{0, 0.5f, 0});
        floor->GetObject()->SetLayer(GameLayers::ShotSurface);
        floor->GetObject()->SetTag(Hit::SurfaceTypes::TagOf(Hit::SurfaceType::MetalGrate));
        Spawn();
        player = players->LocalPlayer();
        sounds = player->GetComponent<Player::Sound::PlayerSoundController>();
    }

    /// Returns the player's sounds since the last call, with their parameters and whether they have a
    /// position.
    std::string TakeSounds() {
        std::string list;
        for (const auto& record : AudioSystem::Current().Records()) {
            if (record.kind != AudioSystem::Record::Kind::Started || !record.sound.starts_with("Player/"))
                continue;
            list += record.sound.substr(7);
            for (const auto& [name, value] : record.parameters)
                list += " " + name + std::to_string(int(value));
            list += record.position ? " there, " : ", ";
        }
        AudioSystem::Current().ClearRecords();
        return list;
    }

    void TakeHit(Inventory::WeaponId weapon, bool isHeadshot, const Vector3& point) {
        Hit::HitRecord record;
        record.Victim = player->RoomPlayer();
        record.WeaponParameters = Inventory::WeaponManager::Instance()->GetParameters(weapon);
        record.IsHeadshot = isHeadshot;
        record.HitData.BoneHits.emplace_back().Point = point;
        sounds->OnPlayerHit(record);
    }

    Ref<PlayerController> player;
    Ref<Player::Sound::PlayerSoundController> sounds;
};

}  // namespace

TEST_F(PlayerSound, StepsDependOnTheGroundAndTheTeam) {
    player->SwitchToFpsView();
    Frame(10);
    TakeSounds();
    sounds->OnFootstepA();
    sounds->OnJumped();
    sounds->OnLanded(1);
    EXPECT_EQ(TakeSounds(), "TrStep surface3, TrJump, TrLand surface3, ");

    player->SwitchToTpsView();
    sounds->OnFootstepB();
    sounds->OnLanded(1);
    EXPECT_EQ(TakeSounds(), "OtherStep surface3 team_enemy1 there, OtherLand surface3 there, ")
        << "a player without a team does not hear others as enemies";
}

TEST_F(PlayerSound, HitsAreHeardNearbyAndDeathsFromAfar) {
    player->SwitchToTpsView();
    PlayerPropertyKeys::SetHelmet(player->RoomPlayer(), true);
    TakeSounds();
    TakeHit(Inventory::WeaponId::M4, true, start);
    TakeHit(Inventory::WeaponId::Knife, true, start);
    EXPECT_EQ(TakeSounds(), "OtherHitHead helmet1 there, OtherCutBody there, ");

    MainCamera::Instance()->CachedTransform()->SetPosition(start + Vector3{0, 0, 16});
    PlayerPropertyKeys::SetHealth(player->RoomPlayer(), 0);
    TakeHit(Inventory::WeaponId::M4, false, start);
    EXPECT_EQ(TakeSounds(), "Death there, ");
}

TEST_F(PlayerSound, DeathsByExplosionsAreHeardWhereThePlayerStood) {
    player->SwitchToTpsView();
    PlayerPropertyKeys::SetHealth(player->RoomPlayer(), 0);
    TakeSounds();
    TakeHit(Inventory::WeaponId::Bomb, false, Vector3::Zero);
    const auto& records = AudioSystem::Current().Records();
    ASSERT_FALSE(records.empty());
    EXPECT_EQ(records.back().sound, "Player/Death");
    EXPECT_EQ(records.back().position, player->CachedTransform()->Position());
}
