#include "tarnwick/weapons/WeaponSoundController.h"

#include "tarnwick/player/camera/MainCamera.h"

namespace Vornhelm::Tarnwick::Inventory::Knife {
FIELDS(KnifeSoundController)
}

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponSoundController)

static constexpr float AudibleDistance = 20;  // metres

namespace {

SoundInstanceRef Create(const std::string& path) {
    return path.empty() ? nullptr : AudioSystem::Current().CreateInstance(path);
}
void Release(const SoundInstanceRef& sound) {
    if (sound) sound->Release();
}

}  // namespace

void WeaponSoundController::Setup(const WeaponAssets& assets) {
    Controller::Setup(assets);
    const WeaponSoundParameters& parameters = *assets.SoundParameters();
    for (const WeaponEventSound& event : parameters.EventSounds()) {
        _events[event._eventType] = {Create(event._fpsSoundEvent), Create(event._tpsSoundEvent)};
    }
    _deploy = {Create(parameters.FpsDeploySoundEvent()), Create(parameters.TpsDeploySoundEvent())};
}

void WeaponSoundController::WhenDestroyed() {
    for (const auto& [type, sounds] : _events) {
        Release(sounds.fps);
        Release(sounds.tps);
    }
    Release(_deploy.fps);
    Release(_deploy.tps);
}

void WeaponSoundController::Play(const Sounds& sounds) {
    if (IsFps()) {
        if (sounds.fps) sounds.fps->Start();
    } else if (sounds.tps && !IsTooFar()) {
        sounds.tps->SetPosition(PlayerTransform()->Position());
        sounds.tps->Start();
    }
}

void WeaponSoundController::Take() {
    Play(_deploy);
}
void WeaponSoundController::Put() {
    const SoundInstanceRef& sound = IsFps() ? _deploy.fps : _deploy.tps;
    if (sound) sound->Stop();
}
void WeaponSoundController::PlayEvent(Animation::WeaponEventType event) {
    const auto sounds = _events.find(event);
    if (sounds != _events.end()) Play(sounds->second);
}

/// Measured from the holder, because the weapon is not moved along while the holder is out of sight.
bool WeaponSoundController::IsTooFar() const {
    const Vector3 ears = MainCamera::Instance()->CachedTransform()->Position();
    return (PlayerTransform()->Position() - ears).Length() > AudibleDistance;
}

}  // namespace Vornhelm::Tarnwick::Inventory
