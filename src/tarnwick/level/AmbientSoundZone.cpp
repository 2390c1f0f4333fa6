#include "tarnwick/level/AmbientSoundZone.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/RigidBody.h"
#include "tarnwick/core/GameLayers.h"

namespace Vornhelm::Tarnwick::Sound {

FIELDS(AmbientSoundZone)
FIELDS(ColliderTrigger)
FIELDS(AmbientSoundTrigger)

void AmbientSoundZone::Setup(const AmbientSoundParameters::Parameter& parameter) {
    _exitByParameter = parameter._exitByParameter;
    for (int i = 0; i < (_exitByParameter ? 2 : 1); i++) {
        _sounds.push_back(AudioSystem::Current().CreateInstance(parameter._soundEvent));
        _sounds.back()->SetPosition(GetTransform()->Position());
    }
    for (const Ref<BoxCollider>& box : GetObject()->FindAllInDescendants<BoxCollider>(true)) {
        box->GetObject()->AddComponent<ColliderTrigger>()->SetZone(this);
    }
}

void AmbientSoundZone::OnEnter() {
    if (_insideCount++ > 0) return;
    if (_exitByParameter) _sounds[_current]->SetParameter("exit", 0);
    _sounds[_current]->Start();
}

void AmbientSoundZone::OnExit() {
    if (--_insideCount > 0) return;
    StopSound();
    _current = (_current + 1) % _sounds.size();
}

void AmbientSoundZone::StopSound() {
    if (_exitByParameter) {
        _sounds[_current]->SetParameter("exit", 1);
    } else {
        _sounds[_current]->Stop();
    }
}

void AmbientSoundZone::WhenDestroyed() {
    for (const SoundInstanceRef& sound : _sounds) {
        sound->Stop();
        sound->Release();
    }
}

void ColliderTrigger::WhenCreated() {
    GetObject()->SetLayer(GameLayers::AmbienceZone);
    GetComponent<BoxCollider>()->SetTrigger(true);
}
void ColliderTrigger::OnTriggerEntered(const Ref<Collider>& other) {
    if (_zone) _zone->OnEnter();
}
void ColliderTrigger::OnTriggerLeft(const Ref<Collider>& other) {
    if (_zone) _zone->OnExit();  // null when the level ends
}

Ref<AmbientSoundTrigger> AmbientSoundTrigger::Create(const Ref<CharacterCapsule>& character) {
    const auto object = SceneObject::Create("AmbientSoundTrigger", character->GetTransform());
    object->SetLayer(GameLayers::AmbienceTrigger);
    const Ref<CapsuleCollider> capsule = object->AddComponent<CapsuleCollider>();
    capsule->SetTrigger(true);
    capsule->SetCenter(character->Center());
    capsule->SetRadius(character->Radius());
    capsule->SetHeight(character->Height());
    const Ref<RigidBody> body = object->AddComponent<RigidBody>();
    body->SetKinematic(true);
    body->SetUsesGravity(false);
    body->SetMass(0);
    return object->AddComponent<AmbientSoundTrigger>();
}

}  // namespace Vornhelm::Tarnwick::Sound
