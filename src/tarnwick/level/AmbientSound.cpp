#include "tarnwick/level/AmbientSound.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/level/AmbientSoundZone.h"

namespace Vornhelm::Tarnwick::Sound {

FIELDS(AmbientSoundParameters::Parameter, _ambientType, _soundEvent, _exitByParameter)
FIELDS(AmbientSoundParameters, _parameters)
FIELDS(AmbientSound)

const AmbientSoundParameters::Parameter* AmbientSoundParameters::Find(AmbientType type) const {
    const auto found = std::ranges::find(_parameters, type, &Parameter::_ambientType);
    return found == _parameters.end() ? nullptr : &*found;
}

static AssetRef<AmbientSoundParameters> LoadParameters() {
    return ResourceLoader::Load<AmbientSoundParameters>("Settings/AmbientSoundParameters");
}

void AmbientSound::Prepare() {
    const auto parameters = LoadParameters();
    const auto prepare = [&](AmbientType type) {
        if (const auto* sound = parameters->Find(type)) AudioSystem::Current().Prepare(sound->_soundEvent);
    };
    const Ref<SceneObject> root = SceneObject::Find("Ambience");
    if (!root) return prepare(AmbientType::LevelDefault);
    prepare(AmbientSoundTable::TypeOf(root->Tag()));
    for (const Ref<Transform>& zone : root->GetTransform()->Children())
        prepare(AmbientSoundTable::TypeOf(zone->GetObject()->Tag()));
}

void AmbientSound::Play() {
    const auto parameters = LoadParameters();
    Ref<SceneObject> root = SceneObject::Find("Ambience");
    if (!root) {
        root = SceneObject::Create("Ambience");
        root->SetTag(AmbientSoundTable::TagOf(AmbientType::LevelDefault));
    }
    root->AddComponent<AmbientSound>()->Setup(*parameters);
}

void AmbientSound::Setup(const AmbientSoundParameters& parameters) {
    const auto* own = parameters.Find(AmbientSoundTable::TypeOf(GetObject()->Tag()));
    if (!own) return;
    _event = AudioSystem::Current().CreateInstance(own->_soundEvent);
    _event->Start();
    for (const Ref<Transform>& child : GetTransform()->Children()) {
        const auto* zone = parameters.Find(AmbientSoundTable::TypeOf(child->GetObject()->Tag()));
        if (zone) child->GetObject()->AddComponent<AmbientSoundZone>()->Setup(*zone);
    }
    StartRoutine(VariationRoutine());
}

Routine AmbientSound::VariationRoutine() {
    while (true) {
        _event->SetParameter("variation", Random::Shared().Float(0, 2));
        co_yield Wait::Seconds(float(Random::Shared().Int(60, 180)));
    }
}

void AmbientSound::WhenDestroyed() {
    if (!_event) return;
    _event->Stop();
    _event->Release();
}

}  // namespace Vornhelm::Tarnwick::Sound
