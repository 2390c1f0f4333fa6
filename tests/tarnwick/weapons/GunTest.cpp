#include "tarnwick/weapons/gun/GunController.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioSystem.h"
#include "engine/physics/BoxCollider.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/aim/AngleMath.h"
#include "tarnwick/player/animation/ArmsAnimationController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/sync/WeaponrySnapshot.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/animation/WeaponAnimationController.h"
#include "tarnwick/weapons/gun/GunSnapshot.h"
#include "tarnwick/weapons/gun/GunSoundController.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Inventory;
using Gun::GunAimState;
using Gun::GunController;
using Gun::GunState;
using Player::PlayerInputSnapshot;

namespace {

/// The local player on a floor. `Take` gives them a gun and waits until it is ready.
class Guns : public Player::PlayerTest {
  protected:
    void SetUp() override {
        PlayerTest::SetUp();
        const auto floor = SceneObject::CreateWith<BoxCollider>("Floor");
        floor->SetSize({60, 2, 60});
        floor->GetTransform()->SetPosition({0, -1, 0});
        Spawn();
        player = players->LocalPlayer();
        player->NetworkView()->SetStreaming(false);
        weaponry = player->WeaponryController();
    }

    void Take(WeaponId id) {
        weaponry->SetWeaponById(id, WeaponSetMode::SetAndTake);
        gun = weaponry->CurrentWeapon().As<GunController>();
        Play(2);
        ASSERT_EQ(gun->GetGunState(), GunState::Ready);
    }
    void Step(const PlayerInputSnapshot& input = {}, float seconds = 1 / 60.f) {
        player->ApplyInput(input, seconds);
        Frame(1, seconds);
    }
    void Play(float seconds, const PlayerInputSnapshot& input = {}) {
        for (int i = 0; i < int(seconds * 60 + 0.5f); i++) Step(input);
    }
    int Rounds() const { return gun->MagazineAmmo(); }

    Ref<Player::PlayerController> player;
    Ref<WeaponryController> weaponry;
    Ref<GunController> gun;
};

}  // namespace

TEST_F(Guns, HoldingTheTriggerFiresAtEvenIntervals) {
    Take(WeaponId::M4);
    const float interval = 60.f / 680;
    std::vector<float> times;
    for (int i = 0; i < 20; i++) {
        const int before = gun->ShotCount();
        Step({.Fire = true}, 0.05f);  // shorter than the time between two shots
        if (gun->ShotCount() > before) times.push_back(gun->LastShotTime());
    }
    ASSERT_GE(times.size(), 11u);
    for (size_t i = 1; i < times.size(); i++) EXPECT_NEAR(times[i] - times[i - 1], interval, 0.001f);
    EXPECT_EQ(Rounds(), 30 - int(times.size()));
    const auto& sounds = AudioSystem::Current().Records();
    const auto burst = std::ranges::find_if(
        sounds, [](const AudioSystem::Record& record) { return record.sound.starts_with("Guns/M4"); });
    ASSERT_NE(burst, sounds.end());
    EXPECT_FLOAT_EQ(burst->parameters.at("interval"), interval) << "the sound's rate is not the gun's";

    Play(0.5f);
    const int before = gun->ShotCount();
    Step({.Fire = true});
    EXPECT_EQ(gun->ShotCount(), before + 1)
        << "the gun did not fire in the step in which the trigger was pulled";
    Play(0.5f);
    EXPECT_EQ(gun->ShotCount(), before + 1) << "the gun fired after the trigger was released";
}

TEST_F(Guns, TheFireRateDependsOnNeitherFrameRateNorLifetime) {
    Take(WeaponId::AKR);
    for (const float rate : {20.f, 30.f, 60.f, 240.f}) {  // ten shots a second, each due at a frame's end
        for (int i = 0; i < 200; i++) player->ApplyInput({}, 0.2f);
        gun->SetMagazineAmmo(30);
        const int before = gun->ShotCount();
        for (int i = 0; i < int(2 * rate); i++) Step({.Fire = true}, 1 / rate);
        EXPECT_NEAR(gun->ShotCount() - before, 20, 1) << rate << " frames a second";
    }
    player->ApplyInput({}, 40 * 3600);  // without a frame, as falling for that long would kill the player
    gun->SetMagazineAmmo(30);
    const int before = gun->ShotCount();
    for (int i = 0; i < 2 * 144; i++) player->ApplyInput({.Fire = true}, 1 / 144.f);
    EXPECT_NEAR(gun->ShotCount() - before, 20, 2) << "the fire rate is different after 40 hours in a match";
}

TEST_F(Guns, ShotsThatAreDueWhenTheTriggerIsReleasedAreFired) {
    Take(WeaponId::G22);  // one shot every 0.15 s
    const int before = gun->ShotCount();
    for (const bool isPulled : {true, false, true, false, false, false}) Step({.Fire = isPulled}, 0.06f);
    EXPECT_EQ(gun->ShotCount(), before + 2);
    EXPECT_EQ(
        std::ranges::count(AudioSystem::Current().Records(), "Guns/G22Other", &AudioSystem::Record::sound),
        2);
}

TEST_F(Guns, AFullMagazineDoesNotRingAfterALowOne) {
    Take(WeaponId::M4);
    const auto sound = gun->GetComponent<Gun::GunSoundController>();
    sound->SetViewMode(Player::ViewMode::FPS);
    AudioSystem::Current().ClearRecords();
    for (const bool isLow : {true, true, false, false}) {  // bursts alternate between two sounds
        sound->PlayShot(isLow);
        sound->StopShot();
    }
    int bursts = 0;
    for (const auto& record : AudioSystem::Current().Records()) {
        if (record.sound != "Guns/M4") continue;
        bursts++;
        const auto rings = record.parameters.find("critical_ammo");
        if (rings != record.parameters.end()) EXPECT_EQ(rings->second, 0.0f) << "burst " << bursts;
    }
    EXPECT_EQ(bursts, 4);
}

TEST_F(Guns, GunsReloadByMagazineOrRoundByRound) {
    Take(WeaponId::M4);
    gun->SetMagazineAmmo(5);
    gun->SetReserveAmmo(10);
    Step({.Reload = true});
    Play(1);
    EXPECT_EQ(gun->GetGunState(), GunState::Reloading);
    EXPECT_EQ(Rounds(), 5);
    Play(3);
    EXPECT_EQ(gun->GetGunState(), GunState::Ready);
    EXPECT_EQ(Rounds(), 15);
    EXPECT_EQ(gun->ReserveAmmo(), 0);
    Step({.Reload = true});
    EXPECT_EQ(gun->GetGunState(), GunState::Ready) << "the gun reloads although its reserve is empty";

    Take(WeaponId::SM1014);
    gun->SetMagazineAmmo(3);
    Step({.Reload = true});
    ASSERT_TRUE(RunUntil([&] { return Step(), Rounds() == 5; }));
    Step({.Fire = true});
    EXPECT_EQ(Rounds(), 4) << "the gun did not fire while it was being reloaded";
    EXPECT_EQ(gun->GetGunState(), GunState::Ready);
}

TEST_F(Guns, AGunReloadedWhileAimingIsReadyWhenTheArmsAre) {
    Take(WeaponId::M16);
    gun->SetMagazineAmmo(3);
    Step({.Aim = true});
    Play(1);
    Step({.Reload = true});
    Play(0.5f);
    while (gun->GetGunState() != GunState::Ready) Step();
    Play(0.2f);
    EXPECT_TRUE(player->BodyAnimationController()->IsInLayerOneBaseState("M16"));
}

TEST_F(Guns, TheArmsRestAfterAShotThatInterruptsAReload) {
    Take(WeaponId::SM1014);
    // The number of steps from the reload request to the shot. The arms start to reload in the first one.
    for (const int steps : {1, 2, 10, 60}) {
        gun->SetMagazineAmmo(3);
        Step({.Reload = true});
        for (int i = 1; i < steps; i++) Step();
        Step({.Fire = true});
        Play(1.5f);
        EXPECT_TRUE(player->BodyAnimationController()->IsInLayerOneBaseState("SM1014")) << steps;
    }
}

TEST_F(Guns, TheScopeOfADroppedRifleIsHeardBeingLowered) {
    Take(WeaponId::AWM);
    Step({.Aim = true});
    Play(0.5f);
    AudioSystem::Current().ClearRecords();
    weaponry->DropSlotImmediately(1, Vector3::Forward);
    Play(0.1f);
    const auto& records = AudioSystem::Current().Records();
    EXPECT_EQ(std::ranges::count(records, std::string("Guns/ScopeOther"), &AudioSystem::Record::sound), 1);
}

TEST_F(Guns, AnEmptyGunReloadsByItself) {
    Take(WeaponId::G22);
    gun->SetMagazineAmmo(1);
    Play(0.2f, {.Fire = true});
    EXPECT_EQ(Rounds(), 0);
    Play(4, {.Fire = false});
    EXPECT_EQ(Rounds(), 17);
}

TEST_F(Guns, GunsAreHeardNoLongerThanTheyFire) {
    // A burst that is still playing is not started again.
    const auto bursts = [](const std::string& sound) {
        return std::ranges::count(AudioSystem::Current().Records(), sound, &AudioSystem::Record::sound);
    };
    Take(WeaponId::SM1014);
    gun->SetReserveAmmo(0);
    for (int i = 0; i < 2; i++) {
        gun->SetMagazineAmmo(1);
        Play(1, {.Fire = true});
    }
    EXPECT_EQ(bursts("Guns/SM1014Other"), 2) << "the sound went on after the last shell";

    Take(WeaponId::M4);
    Play(0.5f, {.Fire = true});
    Step({.Reload = true, .Fire = true});
    gun->GetComponent<Gun::GunSoundController>()->PlayShot(false);
    EXPECT_EQ(bursts("Guns/M4Other"), 2)
        << "the sound went on while the gun was reloaded with the trigger held";
}

TEST_F(Guns, TheScopeIsLoweredBetweenShotsAndHidesTheArmsWhileRaised) {
    Take(WeaponId::AWM);
    const auto arms = player->FpsCameraHolder();
    EXPECT_TRUE(arms->IsActiveSelf());
    Step({.Aim = true});
    Step();
    EXPECT_EQ(gun->State(), GunAimState::Aiming);
    arms->SetActive(true);  // as when somebody starts spectating
    Step();
    EXPECT_FALSE(arms->IsActiveSelf());

    Step({.Fire = true});
    Step();
    Step();
    EXPECT_EQ(gun->State(), GunAimState::AimingReload);
    EXPECT_TRUE(arms->IsActiveSelf());
    Play(2);
    EXPECT_EQ(gun->State(), GunAimState::Aiming) << "the scope was not raised again after the shot";
    weaponry->SelectSlot(WeaponIdExtension::KnifeSlot);
    Play(1);
    EXPECT_TRUE(arms->IsActiveSelf());
}

TEST_F(Guns, ANewWeaponIgnoresActionsMeantForTheLastOne) {
    weaponry->SetWeaponById(WeaponId::G22, WeaponSetMode::SetAndTake);
    Take(WeaponId::M16);
    Step({.Fire = true});
    Step({.Aim = true});
    Play(0.1f);
    Step({.WeaponSlot = 2});
    Play(1.5f);
    const auto body = player->BodyAnimationController();
    EXPECT_EQ(body->GetAnimator()->CurrentState(1).shortNameHash, AnimatorHash("Idle_G22"));

    // The fire button was held while the bomb was taken in hand, and released before planting could begin.
    weaponry->SetWeaponById(WeaponId::Bomb, WeaponSetMode::SetAndTake);
    body->PlantBomb();
    body->SetActionIndex(WeaponId::Bomb);
    Play(1.5f);
    EXPECT_EQ(body->GetAnimator()->CurrentState(1).shortNameHash, AnimatorHash("Idle_Bomb"));
}

TEST_F(Guns, PuttingAGunAwayEndsItsRecoil) {
    Take(WeaponId::M4);
    player->SwitchToFpsView();
    const Ref<Transform> eyes = player->MainCameraHolder();
    const auto kick = [&] { return Vector3::Angle(eyes->Forward(), eyes->Parent()->Forward()); };
    Play(0.5f, {.Fire = true});
    EXPECT_GT(kick(), 0.5f);
    weaponry->SelectSlot(WeaponIdExtension::KnifeSlot);
    Play(0.5f);
    EXPECT_LT(kick(), 0.1f);
}

TEST_F(Guns, TheWeaponLagsBehindTheView) {
    Take(WeaponId::M4);
    player->SwitchToFpsView();
    const Ref<Transform> eyes = player->MainCameraHolder();
    for (const Vector2& turn : {Vector2{2, 0}, {-2, 0}, {0, 2}, {0, -2}}) {
        const Vector3 before = eyes->EulerAngles();
        Play(0.2f, {.Look = turn});
        const Vector3 turned = Player::Aim::AngleMath::ShortestDeltas(eyes->EulerAngles(), before);
        // The offset turns the first-person camera, so the weapon moves the other way.
        EXPECT_GT(Vector3::Dot(turned, player->ArmsController()->GetArmsOffset().EulerAngles), 1)
            << ToText(turn);
        Play(1);
    }
}

/// Each player's clock has started at a different time.
TEST_F(Guns, AGunFromThePoolShowsTheShotsOfItsNextOwner) {
    for (const float time : {100.f, 1.f}) {
        Take(WeaponId::M4);
        Gun::GunSnapshot snapshot;
        snapshot.Shots = std::make_shared<std::vector<Gun::ShotBatch>>(1, Gun::ShotBatch{time, {{}}});
        gun->AddEvents(snapshot);
        weaponry->TakeWeaponById(WeaponId::M4);
        EXPECT_EQ(gun->ShotCount(), 1) << "at " << time << " s";
    }
}

TEST_F(Guns, EveryKnifeStrokeIsAnimated) {
    weaponry->SetWeaponById(WeaponId::Knife, WeaponSetMode::SetAndTake);
    Play(2);
    const auto animator = player->BodyAnimationController()->GetAnimator();
    int movements = 0;
    bool wasIdle = true;
    for (int i = 0; i < 225; i++) {
        Step({.Fire = true}, 0.04f);  // most strokes are due within a step, not at its end
        const auto& state = animator->IsInTransition(1) ? animator->NextState(1) : animator->CurrentState(1);
        const bool isIdle = state.shortNameHash == AnimatorHash("Idle_Knife");
        if (std::exchange(wasIdle, isIdle) && !isIdle) movements++;
    }
    EXPECT_EQ(movements, 20) << "the strokes, one every 0.45 s, were not each animated once";
    Journal::TakeErrors();  // about the player's missing camera
}

TEST_F(Guns, AKnifeStrikesAtOnceEvenWhileItIsInspected) {
    weaponry->SetWeaponById(WeaponId::Knife, WeaponSetMode::SetAndTake);
    Play(2);
    const auto animator = player->BodyAnimationController()->GetAnimator();
    const auto isLookedAt = [&] {
        return animator->CurrentState(1).shortNameHash == AnimatorHash("Aim_Knife");
    };
    Step({.Inspect = true});
    Play(0.5f);
    ASSERT_TRUE(isLookedAt());
    Step({.Fire = true});
    Play(0.1f);
    EXPECT_FALSE(isLookedAt());
    Journal::TakeErrors();  // about the player's missing camera
}

TEST_F(Guns, FiringInterruptsTheDrawAnimation) {
    const auto body = player->BodyAnimationController();
    Play(1);                                                         // a new character cannot fire at once
    for (const WeaponId id : {WeaponId::SM1014, WeaponId::Knife}) {  // can fire while being drawn
        weaponry->SetWeaponById(id, WeaponSetMode::SetAndTake);
        Play(0.1f);
        Step({.Fire = true});
        Play(0.1f);
        EXPECT_FALSE(body->IsLayerOneState(ToText(id))) << ToText(id) << " is still being drawn";
        Play(0.7f);
        EXPECT_TRUE(body->IsInLayerOneBaseState(ToText(id))) << ToText(id) << " is not at rest";
    }
    Journal::TakeErrors();  // about the player's missing camera
}

TEST_F(Guns, ALongFrameDoesNotDrawAWeaponTwice) {
    for (const WeaponId id : {WeaponId::G22, WeaponId::Knife}) {
        Take(WeaponId::M4);
        player->ApplyInput({}, 1 / 60.f);
        weaponry->SetWeaponById(id, WeaponSetMode::SetAndTake);  // as after a drop in the same step
        Frame();
        Step({}, 0.1f);
        Play(0.5f);
        EXPECT_FALSE(player->BodyAnimationController()->IsLayerOneState(ToText(id))) << ToText(id);
    }
}

TEST_F(Guns, GunsGetReadyInACharacterThatAnotherPlayerHasUsed) {
    const auto former = weaponry->CreateSnapshot();
    former->Time = 500;  // the other player had played for longer
    weaponry->SetSnapshot(former);
    weaponry->SetTeam(Game::Team::Tr);
    Take(WeaponId::G22);
}

TEST_F(Guns, EachReloadPlaysItsSoundsOnce) {
    const auto reload = [&](float frame) {
        AudioSystem& audio = AudioSystem::Current();
        audio.ClearRecords();
        Step({.Reload = true}, frame);
        for (float time = 0; time < 4.5f; time += frame) Step({}, frame);
        std::string sounds;
        for (const auto& record : audio.Records()) {
            if (record.kind == AudioSystem::Record::Kind::Started) sounds += record.sound + " ";
        }
        return sounds;
    };
    for (const WeaponId id : {WeaponId::G22, WeaponId::Deagle, WeaponId::P90, WeaponId::UMP45, WeaponId::M4,
                              WeaponId::AKR, WeaponId::FAMAS, WeaponId::AWM, WeaponId::M40}) {
        for (const float frame : {1 / 20.f, 1 / 60.f, 1 / 97.f}) {
            Take(id);
            gun->SetMagazineAmmo(1);
            EXPECT_EQ(reload(frame),
                      "Weapons/MagazineOut Weapons/MagazineThrow Weapons/MagazineAttachHand "
                      "Weapons/MagazineIn Weapons/GunLock2 ")
                << ToText(id) << " with frames of " << frame << " s";
        }
    }
    Take(WeaponId::SM1014);
    gun->SetMagazineAmmo(std::int16_t(Rounds() - 3));
    EXPECT_EQ(reload(1 / 60.f), "Weapons/ShellIn Weapons/ShellIn Weapons/ShellIn ");
}

TEST_F(Guns, PlantingIsHeardAfterTakingTheBombFromTheBack) {
    weaponry->SetWeaponById(WeaponId::Bomb, WeaponSetMode::SetAndTake);
    weaponry->SelectSlot(WeaponIdExtension::KnifeSlot);
    weaponry->SelectSlot(WeaponIdExtension::BombSlot);
    Play(2);
    AudioSystem::Current().ClearRecords();
    player->BodyAnimationController()->PlantBomb();
    Play(1);
    const auto& heard = AudioSystem::Current().Records();
    EXPECT_EQ(std::ranges::count(heard, std::string("Bomb/Plant"), &AudioSystem::Record::sound), 1);
}

// How others see a player whose messages were delayed for a moment.
TEST_F(Guns, PlantingIsHeardEvenIfItIsSeenSlightlyLate) {
    weaponry->SetWeaponById(WeaponId::Bomb, WeaponSetMode::SetAndTake);
    Play(2);
    const auto hands = weaponry->CurrentWeapon()->GetComponent<Animation::WeaponAnimationController>();
    const auto countAt = [&](float place) {
        AudioSystem::Current().ClearRecords();
        hands->Play(AnimatorHash("Alt_Bomb"), place, true, 0, false);
        return std::ranges::count(AudioSystem::Current().Records(), std::string("Bomb/Plant"),
                                  &AudioSystem::Record::sound);
    };
    EXPECT_EQ(countAt(0.2f), 1);  // the player has stood still so far
    EXPECT_EQ(countAt(0.21f), 0);
    hands->Play(AnimatorHash("Idle_Bomb"), 0, true, 0, false);
    EXPECT_EQ(countAt(0.05f), 0);
    EXPECT_EQ(countAt(0.2f), 1) << "planting is not heard if its beginning was seen";
}

TEST_F(Guns, PlayersAlwaysHaveAWeaponInHand) {
    Take(WeaponId::G22);
    weaponry->SetWeaponById(WeaponId::Deagle, WeaponSetMode::OnlySet);
    ASSERT_TRUE(weaponry->CurrentWeapon());
    EXPECT_EQ(weaponry->CurrentWeapon()->Id(), WeaponId::Deagle)
        << "the new pistol did not replace the one in hand";
    weaponry->SetWeaponById(WeaponId::M4, WeaponSetMode::OnlySet);
    EXPECT_EQ(weaponry->CurrentWeapon()->Id(), WeaponId::Deagle);
    weaponry->SetWeaponById(WeaponId::AKR, WeaponSetMode::SetAndTakeByPriority);
    EXPECT_EQ(weaponry->CurrentWeapon()->Id(), WeaponId::AKR);
    weaponry->RemoveSlotIfHeld(WeaponIdExtension::PrimarySlot);
    EXPECT_EQ(weaponry->CurrentWeapon()->Id(), WeaponId::Deagle);
}
