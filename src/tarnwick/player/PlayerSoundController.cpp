#include "tarnwick/player/PlayerSoundController.h"

#include "engine/physics/Physics.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/level/SurfaceSoundTable.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/camera/MainCamera.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Player::Sound {

FIELDS(FootstepSound, _stepEvent, _jumpEvent, _landEvent)
FIELDS(HitSound, _bodyEvent, _headshotEvent)
FIELDS(PlayerSoundController, _surfaceTypeFpsTrackInterval, _surfaceTypeTpsTrackInterval,
       _surfaceTypeRaycastDistance, _fpsCtFootstepSound, _fpsTrFootstepSound, _tpsFootstepSound,
       _fpsBulletHitSound, _tpsBulletHitSound, _tpsKnifeHitSound, _tpsDeathSound)

// Hits on others are heard up to these distances from the camera, in metres.
static constexpr float BulletHitDistance = 15;
static constexpr float KnifeHitDistance = 10.5f;

static SoundInstanceRef Create(const std::string& event) {
    return AudioSystem::Current().CreateInstance(event);
}

FootstepSoundInstance::FootstepSoundInstance(const FootstepSound& sound)
    : Step(Create(sound._stepEvent)), Jump(Create(sound._jumpEvent)), Land(Create(sound._landEvent)) {}

void FootstepSoundInstance::Release() const {
    for (const auto& sound : {Step, Jump, Land}) sound->Release();
}

HitSoundInstance::HitSoundInstance(const HitSound& sound)
    : Body(Create(sound._bodyEvent)), Headshot(Create(sound._headshotEvent)) {}

void HitSoundInstance::Release() const {
    for (const auto& sound : {Body, Headshot}) sound->Release();
}

// --- Life cycle ---

void PlayerSoundController::OnReset() {
    Controller::OnReset();
    _fpsCtFootsteps.emplace(_fpsCtFootstepSound);
    _fpsTrFootsteps.emplace(_fpsTrFootstepSound);
    _tpsFootsteps.emplace(_tpsFootstepSound);
    _fpsBulletHit.emplace(_fpsBulletHitSound);
    _tpsBulletHit.emplace(_tpsBulletHitSound);
    _tpsKnifeHit.emplace(_tpsKnifeHitSound);
    _tpsDeath = Create(_tpsDeathSound);
    _ambientTrigger = Tarnwick::Sound::AmbientSoundTrigger::Create(GetComponent<CharacterCapsule>());
}

void PlayerSoundController::SetViewMode(Player::ViewMode viewMode) {
    Controller::SetViewMode(viewMode);
    _ambientTrigger->GetObject()->SetActive(viewMode == Player::ViewMode::FPS);
}

void PlayerSoundController::WhenDestroyed() {
    for (const auto* footsteps : {&_fpsCtFootsteps, &_fpsTrFootsteps, &_tpsFootsteps}) {
        if (*footsteps) (*footsteps)->Release();
    }
    for (const auto* hit : {&_fpsBulletHit, &_tpsBulletHit, &_tpsKnifeHit}) {
        if (*hit) (*hit)->Release();
    }
    if (_tpsDeath) _tpsDeath->Release();
    Controller::WhenDestroyed();
}

// --- Moving ---

void PlayerSoundController::OnFrame() {
    Controller::OnFrame();
    if (!HasTeam()) return;
    const float interval = IsFps() ? _surfaceTypeFpsTrackInterval : _surfaceTypeTpsTrackInterval;
    if (Clock::Time() - _surfaceTime < interval) return;
    _surfaceTime = Clock::Time();
    const Vector3 up = CachedTransform()->Up();
    const auto ground = Physics::Raycast(CachedTransform()->Position() + up, -up, _surfaceTypeRaycastDistance,
                                         Layers::Of(GameLayers::ShotSurface));
    // In the air, the last surface is kept.
    if (!ground) return;
    const auto surface = Hit::SurfaceTypes::FromTag(ground->collider->GetObject()->Tag());
    _surface = Tarnwick::Sound::SurfaceSoundTable::Lookup(surface);
}

const FootstepSoundInstance& PlayerSoundController::Footsteps() const {
    if (!IsFps()) return *_tpsFootsteps;
    return Team() == Game::Team::Ct ? *_fpsCtFootsteps : *_fpsTrFootsteps;
}

void PlayerSoundController::Play(const SoundInstanceRef& sound) const {
    if (!IsFps()) sound->SetPosition(CachedTransform()->Position());
    sound->Start();
}

void PlayerSoundController::PlayStep() {
    const SoundInstanceRef& step = Footsteps().Step;
    step->SetParameter(SoundParameters::Surface, float(_surface));
    if (!IsFps()) {
        const bool isFriend = Game::PlayerProps::GetTeam(RoomService::Client().LocalPlayer()) == Team();
        step->SetParameter(SoundParameters::Enemy, isFriend ? 0 : 1);
    }
    Play(step);
}

void PlayerSoundController::OnFootstepA() {
    PlayStep();
}
void PlayerSoundController::OnFootstepB() {
    PlayStep();
}
void PlayerSoundController::OnJumped() {
    Play(Footsteps().Jump);
}
void PlayerSoundController::OnLanded(float fallTime) {
    const SoundInstanceRef& land = Footsteps().Land;
    land->SetParameter(SoundParameters::Surface, float(_surface));
    Play(land);
}

// --- Hits ---

/// Returns the sound for the body part that was hit; a helmet rings.
static const SoundInstanceRef& Choose(const HitSoundInstance& sounds, const Hit::HitRecord& record) {
    if (!record.IsHeadshot) return sounds.Body;
    sounds.Headshot->SetParameter(PlayerPropertyKeys::HelmetKey,
                                  PlayerPropertyKeys::HasHelmet(record.Victim) ? 1 : 0);
    return sounds.Headshot;
}

void PlayerSoundController::OnPlayerHit(const Hit::HitRecord& record) {
    if (IsFps()) return Choose(*_fpsBulletHit, record)->Start();
    Vector3 point = record.HitData.FirstHit().Point;
    if (point == Vector3::Zero) point = CachedTransform()->Position();  // explosions have no hit point
    PlayHitOnOther(record, point);
    if (!PlayerPropertyKeys::IsDead(record.Victim)) return;
    _tpsDeath->SetPosition(point);
    _tpsDeath->Start();
}

void PlayerSoundController::PlayHitOnOther(const Hit::HitRecord& record, const Vector3& point) const {
    const bool isKnife = Inventory::WeaponIdExtension::IsKnife(record.WeaponParameters->Id());
    const Vector3 camera = MainCamera::Instance()->CachedTransform()->Position();
    const float distance = (CachedTransform()->Position() - camera).Length();
    if (distance > (isKnife ? KnifeHitDistance : BulletHitDistance)) return;
    const SoundInstanceRef& sound = isKnife ? _tpsKnifeHit->Body : Choose(*_tpsBulletHit, record);
    sound->SetPosition(point);
    sound->Start();
}

}  // namespace Vornhelm::Tarnwick::Player::Sound
