#include "tarnwick/weapons/drop/WeaponDropController.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/level/SurfaceSoundTable.h"
#include "tarnwick/weapons/WeaponParameters.h"
#include "tarnwick/weapons/drop/WeaponDropParameters.h"
#include "tarnwick/weapons/drop/WeaponOcclusionController.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"
#include "tarnwick/weapons/model/WeaponMap.h"
#include "tarnwick/weapons/model/WeaponMaterialController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponDropParameters, _force, _material, _dropCollisionEvent, _takeEvent)
FIELDS(WeaponDropController)

// A fall is at its loudest from this impact speed on, in metres per second.
static constexpr float LoudestSpeed = 10;
// The length of the ray that finds the surface on which a weapon has fallen, in metres.
static constexpr float SurfaceDistance = 1.5f;

// --- Set-up ---

void WeaponDropController::Setup(const AssetRef<WeaponParameters>& parameters,
                                 const AssetRef<WeaponDropParameters>& dropParameters) {
    if (!dropParameters) throw ArgumentNullError("a dropped weapon needs its parameters");
    _weaponId = parameters->Id();
    _dropParameters = dropParameters;

    const Ref<SceneObject> object = GetObject();
    ComponentExtensions::GetRequiredComponent<WeaponMap>(object)->Initialize();
    _lodGroup = ComponentExtensions::GetRequiredComponent<WeaponLodGroup>(object);
    _lodGroup->SetLevel(WeaponLodGroup::ThirdPersonLevel);
    _lodGroup->Combine();
    object->SetLayer(GameLayers::DroppedWeapon);

    Ref<Collider> collider;
    if (parameters->DropBoxCollider()) {
        collider = object->AddComponent<BoxCollider>();
    } else {
        const auto hull = object->AddComponent<MeshCollider>();
        hull->SetConvex(true);
        collider = hull;
    }
    collider->SetMaterial(dropParameters->Material());
    _body = object->AddComponent<RigidBody>();
    _body->SetContinuous(true);
    GetTransform()->SetLocalScale(Vector3::One * parameters->FixScale());

    _occlusion = object->AddComponent<WeaponOcclusionController>();
    _occlusion->ResetState();
    _materialController = ComponentExtensions::GetRequiredComponent<WeaponMaterialController>(object);
    _materialController->SetWeapon(_weaponId);

    AudioSystem& audio = AudioSystem::Current();
    for (auto& sound : _collisionSounds) sound = audio.CreateInstance(dropParameters->DropCollisionEvent());
    _takeSound = audio.CreateInstance(dropParameters->TakeEvent());
}

void WeaponDropController::Initialize(int dropId, InventoryItemId skinId, int32_t dropper) {
    _dropId = dropId;
    _skinId = skinId;
    _dropper = dropper;
    _dropTime = Clock::Time();
    _occlusion->Initialize(true);
    _materialController->Initialize(skinId);
    _materialController->Refresh();
}

void WeaponDropController::ApplyDropMessage(const WeaponDropMessage& message) {
    _message = message;
    GetTransform()->SetPosition(message.Position);
    GetTransform()->SetEulerAngles(message.Rotation);
    _body->AddForce(message.Direction.Normalized() * float(_dropParameters->Force()));
}

void WeaponDropController::OnReturnToPool() {
    _occlusion->OnReturnToPool();
    _materialController->OnReturnToPool();
}
void WeaponDropController::WhenDestroyed() {
    for (const auto& sound : {_collisionSounds[0], _collisionSounds[1], _takeSound}) {
        if (sound) sound->Release();
    }
    Component::WhenDestroyed();
}

// --- Sounds and visibility ---

void WeaponDropController::PlayTakeSound() {
    _takeSound->SetPosition(GetTransform()->Position());
    _takeSound->Start();
}

void WeaponDropController::OnContactBegan(const Contact& contact) {
    const Vector3 middle = GetTransform()->Position();
    const Vector3 toGround = contact.points.front() - middle;
    const auto ground =
        Physics::Raycast(middle - toGround, toGround, SurfaceDistance, Layers::Of(GameLayers::ShotSurface));
    if (!ground) return;  // an edge, or an invisible wall
    const auto surface = Player::Hit::SurfaceTypes::FromTag(ground->collider->GetObject()->Tag());
    const SoundInstanceRef& sound = _collisionSounds[_nextCollisionSound];
    _nextCollisionSound = (_nextCollisionSound + 1) % _collisionSounds.size();
    sound->SetPosition(middle);
    sound->SetParameter("surface", float(Sound::SurfaceSoundTable::Lookup(surface)));
    sound->SetParameter("strength", std::min(contact.relativeVelocity.Length() / LoudestSpeed, 1.0f));
    sound->Start();
}

void WeaponDropController::OnOcclusionBecameVisible() {
    _lodGroup->SetVisible(true);
}
void WeaponDropController::OnOcclusionBecameInvisible() {
    _lodGroup->SetVisible(false);
}

}  // namespace Vornhelm::Tarnwick::Inventory
