#include "tarnwick/weapons/gun/GunSoundController.h"

#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

FIELDS(GunSoundController)

// --- Bursts ---

void GunSoundController::ShotEventPool::Create(const std::string& path, float interval) {
    if (path.empty()) return;
    for (SoundInstanceRef& sound : _sounds) {
        sound = AudioSystem::Current().CreateInstance(path);
        sound->SetParameter("interval", interval);
    }
}
void GunSoundController::ShotEventPool::Release() {
    for (const SoundInstanceRef& sound : _sounds) {
        if (sound) sound->Release();
    }
}
void GunSoundController::ShotEventPool::Start() {
    if (!_sounds[0] || _isPlaying) return;
    _current = 1 - _current;
    _sounds[_current]->SetParameter("stop_burst", 0);
    _sounds[_current]->Start();
    _isPlaying = true;
}
void GunSoundController::ShotEventPool::Stop() {
    if (!_isPlaying) return;
    SetLowAmmo(false);  // this sound's next burst may come from a full magazine
    _isPlaying = false;
    _sounds[_current]->SetParameter("stop_burst", 1);
}
void GunSoundController::ShotEventPool::MoveTo(const Vector3& position) {
    for (const SoundInstanceRef& sound : _sounds) {
        if (sound) sound->SetPosition(position);
    }
}
void GunSoundController::ShotEventPool::SetLowAmmo(bool isLow) {
    if (!_isPlaying || isLow == _isAmmunitionLow) return;
    _isAmmunitionLow = isLow;
    _sounds[_current]->SetParameter("critical_ammo", isLow ? 1 : 0);
}

// --- The gun ---

void GunSoundController::Setup(const WeaponAssets& assets) {
    WeaponSoundController::Setup(assets);
    const auto parameters = assets.SoundParameters().As<GunSoundParameters>();
    if (!parameters) throw InvalidCastError(assets.SoundParameters()->Name() + " is not for a gun");
    if (parameters->FpsShotEvent().empty()) return;
    const float interval = 60.0f / float(assets.Parameters().As<GunParameters>()->FireRate());
    _fpsShots.Create(parameters->FpsShotEvent(), interval);
    _shells.Create(parameters->ShellsEvent(), interval);
    _tpsShots.Create(parameters->TpsShotEvent(), interval);
    if (parameters->FpsScopeEvent().empty()) return;
    _fpsSight = AudioSystem::Current().CreateInstance(parameters->FpsScopeEvent());
    _tpsSight = AudioSystem::Current().CreateInstance(parameters->TpsScopeEvent());
}

void GunSoundController::WhenDestroyed() {
    WeaponSoundController::WhenDestroyed();
    for (ShotEventPool* pool : {&_fpsShots, &_tpsShots, &_shells}) pool->Release();
    for (const SoundInstanceRef& sound : {_fpsSight, _tpsSight}) {
        if (sound) sound->Release();
    }
}

void GunSoundController::SetViewMode(Player::ViewMode viewMode) {
    WeaponSoundController::SetViewMode(viewMode);
    StopShot();
    PlaySightOut();
}

void GunSoundController::OnReturnToPool() {
    StopShot();
    PlaySightOut();
    WeaponSoundController::OnReturnToPool();
}

void GunSoundController::PlayShot(bool isAmmunitionLow) {
    if (IsFps()) {
        _fpsShots.Start();
        _shells.Start();
        _fpsShots.SetLowAmmo(isAmmunitionLow);
    } else {
        _tpsShots.MoveTo(PlayerTransform()->Position());
        _tpsShots.Start();
    }
}

void GunSoundController::StopShot() {
    for (ShotEventPool* pool : {&_fpsShots, &_tpsShots, &_shells}) pool->Stop();
}

void GunSoundController::PlaySight(bool isUp) {
    if (isUp == _isSightUp) return;
    _isSightUp = isUp;
    const SoundInstanceRef& sound = IsFps() ? _fpsSight : _tpsSight;
    if (!sound) return;
    if (IsFps()) {
        sound->SetParameter("scope_stop", isUp ? 0 : 1);
    } else {
        sound->SetPosition(PlayerTransform()->Position());
    }
    sound->Start();
}

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
