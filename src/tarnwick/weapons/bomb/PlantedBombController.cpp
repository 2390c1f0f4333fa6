#include "tarnwick/weapons/bomb/PlantedBombController.h"

#include <limits>

#include "engine/drawing/ParticleSystem.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/bomb/BombExtendedParameters.h"
#include "tarnwick/weapons/bomb/BombIndicator.h"
#include "tarnwick/weapons/bomb/BombParameters.h"
#include "tarnwick/weapons/bomb/BombSoundParameters.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"
#include "tarnwick/weapons/model/WeaponMaterialManager.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(PlantedBombController)

// --- Set-up ---

void PlantedBombController::WhenCreated() {
    GetObject()->SetActive(false);
}

void PlantedBombController::Initialize(const AssetRef<BombParameters>& parameters,
                                       const AssetRef<BombSoundParameters>& soundParameters,
                                       const AssetRef<BombExtendedParameters>& extendedParameters) {
    _parameters = parameters;
    _extendedParameters = extendedParameters;

    const Ref<SceneObject> model = Copy(WeaponResources::LoadModel(WeaponId::Bomb), GetTransform());
    const auto look = ComponentExtensions::GetRequiredComponent<WeaponLodGroup>(model);
    look->Initialize(WeaponId::Bomb);
    look->SetLevel(WeaponLodGroup::ThirdPersonLevel);
    WeaponMaterialManager::Instance()->ApplyWeaponMaterial(look, WeaponId::Bomb);
    _indicator = model->FindInDescendants<BombIndicator>(true);
    if (!_indicator) throw MissingComponentError("the bomb's model has no indicator");
    _indicator->Initialize();

    _explosionParticles = Copy(extendedParameters->ExplosionParticle(), GetTransform());
    _explosionParticles->GetTransform()->SetLocalPosition(extendedParameters->ExplosionParticleOffset());
    _explosionParticles->GetObject()->SetActive(false);

    AudioSystem& sounds = AudioSystem::Current();
    _beepSound = sounds.CreateInstance(soundParameters->BeepSoundEvent());
    _detonatedSound = sounds.CreateInstance(soundParameters->DetonatedEvent());
    _defusedSound = sounds.CreateInstance(soundParameters->DefusedEvent());
}

void PlantedBombController::WhenDestroyed() {
    for (const SoundInstanceRef& sound : {_beepSound, _detonatedSound, _defusedSound}) {
        if (!sound) continue;
        sound->Stop();
        sound->Release();
    }
}

// --- The course of a round ---

void PlantedBombController::Plant(const Vector3& position, float yRotation, double time, Action<> onBeep) {
    if (_isPlanted) throw InvalidOperationError("the bomb is already planted");
    const Vector3& angles = _extendedParameters->BombRotation();
    GetTransform()->SetPosition(position + _extendedParameters->BombOffset());
    GetTransform()->SetEulerAngles({angles.x, yRotation, angles.z});
    _plantTime = time;
    _isPlanted = true;
    _beepStep = 0;
    _beepHandler = std::move(onBeep);
    GetObject()->SetActive(true);
    SetEnabled(true);
    _indicator->SetFlare(_extendedParameters->PlantedIndicatorFlare());
    for (const SoundInstanceRef& sound : {_beepSound, _detonatedSound, _defusedSound}) {
        sound->SetPosition(GetTransform()->Position());
    }
}

void PlantedBombController::End() {
    SetEnabled(false);
    _indicator->Stop();
    StopBeep();
}
void PlantedBombController::Explode(bool isSeen) {
    End();
    if (!isSeen) return;
    _explosionParticles->GetObject()->SetActive(true);
    _explosionParticles->Play();
    _detonatedSound->Start();
}
void PlantedBombController::Defuse(bool isSeen) {
    End();
    if (isSeen) _defusedSound->Start();
}

void PlantedBombController::ResetBomb() {
    _explosionParticles->Stop();
    _explosionParticles->GetObject()->SetActive(false);
    GetObject()->SetActive(false);
    _isPlanted = false;
    _beepCountdown = 0;
    _beepHandler = {};
    _indicator->Stop();
    StopBeep();
    _detonatedSound->Stop();
    _defusedSound->Stop();
}

// --- The countdown ---

void PlantedBombController::EachFrame() {
    const double elapsed = RoomService::Client().ServerTime() - _plantTime;
    const auto remaining = float(_parameters->DetonationDuration() - elapsed);
    if (remaining <= _extendedParameters->FinalClipTime()) {
        _indicator->SetFlare(_extendedParameters->DetonatedIndicatorFlare());
        _indicator->Play(std::numeric_limits<float>::max(), _extendedParameters->PlantedIndicatorBrightness(),
                         false);
        SetBeepElement(BombSoundParameters::FinalElementIndex);
        SetEnabled(false);
    } else if ((_beepCountdown -= Clock::FrameTime()) <= 0) {
        const float interval = GetBeepInterval(remaining);
        _beepCountdown += interval;  // keeps the remainder, so that the light stays in time with the sound
        Beep(interval);
    }
}

float PlantedBombController::GetBeepInterval(float remaining) {
    const std::vector<BombBeepStep>& steps = _extendedParameters->BeepSteps();
    if (_beepStep >= steps.size()) return 0;
    while (_beepStep + 1 < steps.size() && steps[_beepStep + 1]._time > remaining) _beepStep++;
    return steps[_beepStep]._interval;
}

void PlantedBombController::Beep(float interval) {
    SetBeepElement(int(_beepStep));
    _indicator->Play(interval, _extendedParameters->PlantedIndicatorBrightness(), false);
    if (_beepHandler) _beepHandler();
}

/// The sound event repeats its beeps by itself.
void PlantedBombController::SetBeepElement(int element) {
    if (element == _beepElement) return;
    _beepElement = element;
    _beepSound->SetParameter(BombSoundParameters::ElementParameterName, float(element));
    if (!_beepSound->IsPlaying()) _beepSound->Start();
}

void PlantedBombController::StopBeep() {
    _beepSound->Stop();
    _beepElement = 0;
    _beepSound->SetParameter(BombSoundParameters::ElementParameterName, 0);
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
