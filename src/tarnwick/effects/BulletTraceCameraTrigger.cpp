#include "tarnwick/effects/BulletTraceCameraTrigger.h"

#include "engine/physics/Physics.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/occlusion/OcclusionControl.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(BulletTraceCameraTrigger)

void BulletTraceCameraTrigger::Setup(const TraceSoundParameters& parameters) {
    _capsule = SceneObject::CreateWith<CapsuleCollider>("NearMissTrigger", GetTransform());
    _capsule->GetObject()->SetLayer(GameLayers::NearMiss);
    _capsule->SetTrigger(true);
    _capsule->SetRadius(parameters._triggerRadius);
    _capsule->SetHeight(parameters._triggerHeight);
    _sounds = SoundRing(parameters._soundEvent, parameters._eventInstanceCount);
}

void BulletTraceCameraTrigger::CheckNearMiss(const Vector3& start, const Vector3& end) {
    if (!_capsule) throw InvalidOperationError("near misses were checked before Setup");
    constexpr Layers::Mask layers = Layers::Of(GameLayers::NearMiss);
    const auto entry = Physics::Linecast(start, end, layers);
    if (!entry) return;
    // A bullet that ends beside the player has no exit.
    const auto exit = Physics::Linecast(end, start, layers);
    const Vector3 nearest = Vector3::Lerp(entry->point, exit ? exit->point : end, 0.5f);
    if (!Occlusion::Dynamic::OcclusionControl::Instance()->IsInLineOfSight(nearest)) return;
    const SoundInstanceRef& sound = _sounds.Next();
    sound->SetPosition(nearest);
    sound->Start();
}

}  // namespace Vornhelm::Tarnwick::Effects
