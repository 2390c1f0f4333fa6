#include "tarnwick/player/ragdoll/RagdollController.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterJoint.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/ragdoll/PhysicsDamper.h"
#include "tarnwick/player/ragdoll/RagdollManager.h"
#include "tarnwick/player/ragdoll/RagdollOcclusionController.h"
#include "tarnwick/player/ragdoll/RagdollParameters.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(RagdollController)

namespace {

using enum BipedMap::Bone;

/// A third of an impulse is applied at once, and a third in each of the next three physics steps: in total, a
/// third more than the impulse.
constexpr int ImpulseSteps = 3;
/// Weaker hits still push the body with this impulse, in newton seconds.
constexpr float MinImpulse = 50;
constexpr float Lifetime = 3;  // seconds

/// The bones that have a joint, each with the bone that it is attached to.
constexpr std::pair<BipedMap::Bone, BipedMap::Bone> Joints[] = {{LeftThigh, Hip},
                                                                {RightThigh, Hip},
                                                                {Spine1, Hip},
                                                                {Spine2, Spine1},
                                                                {LeftUpperarm, Spine2},
                                                                {RightUpperarm, Spine2},
                                                                {Head, Spine2},
                                                                {LeftForearm, LeftUpperarm},
                                                                {LeftHand, LeftForearm},
                                                                {RightForearm, RightUpperarm},
                                                                {RightHand, RightForearm},
                                                                {LeftCalf, LeftThigh},
                                                                {LeftFoot, LeftCalf},
                                                                {RightCalf, RightThigh},
                                                                {RightFoot, RightCalf}};

/// Returns the bone that takes the impulse: some bones have no rigid body of their own.
BipedMap::Bone ResolveImpulseBone(BipedMap::Bone bone) {
    if (bone == Neck) return Head;
    return bone == LeftShoulder || bone == RightShoulder ? Spine2 : bone;
}

void CopyHandPose(const Ref<Transform>& source, const Ref<Transform>& target) {
    const auto &from = source->Children(), &to = target->Children();
    for (size_t i = 0; i < std::min(from.size(), to.size()); i++) {
        to[i]->SetLocalRotation(from[i]->LocalRotation());
        CopyHandPose(from[i], to[i]);
    }
}

}  // namespace

// --- Set-up ---

void RagdollController::Setup(const Ref<Player::BipedMap>& rig, const AssetRef<RagdollParameters>& parameters,
                              bool autoReturn) {
    _parameters = parameters;
    _autoReturn = autoReturn;
    _bipedMap = ComponentExtensions::GetRequiredComponent<Player::BipedMap>(GetObject());
    _lods = ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(GetObject());
    _occlusion = GetObject()->AddComponent<RagdollOcclusionController>();
    _occlusion->ResetState();
    BuildRig(*rig);
}

void RagdollController::BuildRig(const Player::BipedMap& rig) {
    CopyPose(rig);  // joints are at rest in the pose in which they are connected
    CopyBone(rig.GetBone(Hip), _bipedMap->GetBone(Hip));
    for (const auto& [child, parent] : Joints) CopyBone(rig.GetBone(child), _bipedMap->GetBone(child));
    for (const Bone hand : {LeftHand, RightHand}) CopyHandPose(rig.GetBone(hand), _bipedMap->GetBone(hand));
    for (const auto& [child, parent] : Joints) ConnectJoint(child, parent);
}

void RagdollController::CopyBone(const Ref<Transform>& source, const Ref<Transform>& target) {
    const Ref<SceneObject> object = target->GetObject();
    const auto model = ComponentExtensions::GetRequiredComponent<RigidBody>(source);
    object->SetLayer(source->GetObject()->Layer());
    const auto body = _rigidbodies.emplace_back(object->AddComponent<RigidBody>());
    body->SetMass(model->Mass());
    body->SetDrag(model->Drag());
    body->SetAngularDrag(model->AngularDrag());
    body->SetKinematic(true);  // until a player dies
    CopyCollider(source, object);
    if (const auto damper = source->GetComponent<PhysicsDamper>()) {
        _dampers.emplace_back(object->AddComponent<PhysicsDamper>())->CopyFrom(*damper);
    }
    if (const auto joint = source->GetComponent<CharacterJoint>()) {
        object->AddComponent<CharacterJoint>()->SetSettings(joint->Settings());
    }
}

void RagdollController::CopyCollider(const Ref<Transform>& source, const Ref<SceneObject>& target) {
    Ref<Collider> copy;
    if (const auto capsule = source->GetComponent<CapsuleCollider>()) {
        const auto made = target->AddComponent<CapsuleCollider>();
        made->SetCenter(capsule->Center());
        made->SetDirection(capsule->Direction());
        made->SetRadius(capsule->Radius());
        made->SetHeight(capsule->Height());
        made->SetMaterial(capsule->Material());
        copy = made;
    } else if (const auto box = source->GetComponent<BoxCollider>()) {
        const auto made = target->AddComponent<BoxCollider>();
        made->SetCenter(box->Center());
        made->SetSize(box->Size());
        made->SetMaterial(box->Material());
        copy = made;
    }
    if (copy) _colliders.push_back(copy);
}

void RagdollController::ConnectJoint(Bone child, Bone parent) {
    const auto body = _bipedMap->GetBone(parent)->GetComponent<RigidBody>();
    const Ref<Transform> bone = _bipedMap->GetBone(child);
    ComponentExtensions::GetRequiredComponent<CharacterJoint>(bone)->SetConnectedBody(body);
    if (const auto damper = bone->GetComponent<PhysicsDamper>()) damper->SetConnectedBody(body);
}

/// Copies the rotations of all bones except the neck and the fingers.
void RagdollController::CopyPose(const Player::BipedMap& source) {
    const auto place = [](const Ref<Transform>& target, const Ref<Transform>& from) {
        target->SetPosition(from->Position());
        target->SetRotation(from->Rotation());
    };
    place(GetTransform(), source.GetTransform());
    place(_bipedMap->GetBone(Hip), source.GetBone(Hip));
    for (const Bone bone : {Head, LeftUpperarm, LeftForearm, RightUpperarm, RightForearm, RightShoulder,
                            LeftShoulder, LeftThigh, LeftCalf, LeftFoot, RightThigh, RightCalf, RightFoot,
                            LeftHand, RightHand, Spine1, Spine2, Hip}) {
        _bipedMap->GetBone(bone)->SetLocalRotation(source.GetBone(bone)->LocalRotation());
    }
    _bipedMap->GetBone(Neck)->SetLocalPosition(source.GetBone(Neck)->LocalPosition());
}

void RagdollController::Initialize(Game::Team team, int32_t playerId) {
    _team = team;
    _playerId = playerId;
}

void RagdollController::OnReturnToPool() {
    _team = Game::Team::None;
    _playerId = 0;
    SetSimulated(false, Vector3::Zero);
    _occlusion->OnReturnToPool();
    _lods->SetVisible(false);
}

void RagdollController::SetSimulated(bool isSimulated, const Vector3& velocity) {
    SetEnabled(isSimulated);
    for (const auto& body : _rigidbodies) {
        body->SetKinematic(!isSimulated);
        body->SetDetectsCollisions(isSimulated);
        body->SetVelocity(velocity);
        body->SetAngularVelocity(Vector3::Zero);
    }
    for (const auto& shape : _colliders) shape->SetEnabled(isSimulated);
    for (const auto& damper : _dampers) damper->SetEnabled(isSimulated);
}

// --- A death ---

void RagdollController::Simulate(const Ref<Player::BipedMap>& pose, const Vector3& characterVelocity,
                                 const Hit::HitData& hitData) {
    const bool hasAngle = hitData.Direction != Vector3::Zero && characterVelocity != Vector3::Zero;
    const float angle = hasAngle ? Vector3::Angle(hitData.Direction, characterVelocity) : 0;
    const float share = _parameters->inertialVelocityDistribution.Evaluate(angle / 180);

    CopyPose(*pose);
    _occlusion->Initialize(true);
    if (_autoReturn && !_occlusion->IsVisible()) return;  // already back in its pool
    SetSimulated(true, characterVelocity * share);
    PushAll(hitData);
    if (!_autoReturn) return;
    StopAllRoutines();
    StartRoutine(ReturnAfter(Lifetime));
}

void RagdollController::PushAll(const Hit::HitData& hitData) {
    float sum = 0;
    for (const auto& hit : hitData.BoneHits) sum += hit.Impulse;
    const float extra = sum < MinImpulse ? (MinImpulse - sum) / float(hitData.BoneHits.size()) : 0;
    for (const auto& hit : hitData.BoneHits) ApplyImpulse(hit.Bone, hit.Impulse + extra, hitData.Direction);
}

/// Of several hits, only the last one keeps pushing in the following steps.
void RagdollController::ApplyImpulse(Bone hitBone, float magnitude, const Vector3& direction) {
    const Bone bone = ResolveImpulseBone(hitBone);
    const auto bodyOf = [this](Bone which) { return _bipedMap->GetBone(which)->GetComponent<RigidBody>(); };
    if (!bodyOf(bone)) return;  // a thumb has no rigid body
    const Vector3 pushDirection =
        (direction.Normalized() * 3 + Vector3::Up).Normalized();  // a little upwards
    _pendingImpulses.clear();
    _impulseStep = 0;

    const auto& groups = _parameters->boneAffectGroup;
    const auto group = std::ranges::find(groups, bone, &RagdollParameters::BoneAffectGroup::bone);
    if (group == groups.end()) return Push(bodyOf(bone), pushDirection * magnitude);
    float total = group->weight;
    for (const auto& other : group->affects) total += other.weight;
    for (const auto& other : group->affects)
        Push(bodyOf(other.bone), pushDirection * (other.weight / total * magnitude));
    Push(bodyOf(bone), pushDirection * (group->weight / total * magnitude));
}

void RagdollController::Push(const Ref<RigidBody>& body, const Vector3& impulse) {
    body->AddImpulse(impulse / ImpulseSteps);
    _pendingImpulses.push_back({body, impulse});
}

void RagdollController::Hit(const Vector3& impulse, Bone bone) {
    const auto body = _bipedMap->GetBone(ResolveImpulseBone(bone))->GetComponent<RigidBody>();
    if (!body) return;
    _pendingImpulses.clear();
    _impulseStep = 0;
    Push(body, impulse);
}

void RagdollController::EachPhysicsStep() {
    if (_impulseStep >= ImpulseSteps) return;
    for (const auto& [body, impulse] : _pendingImpulses) body->AddImpulse(impulse / ImpulseSteps);
    _impulseStep++;
}

// --- Return to the pool ---

Routine RagdollController::ReturnAfter(float seconds) {
    co_yield Wait::Seconds(seconds);
    RagdollManager::Instance()->ReturnToPool(this);
}

void RagdollController::OnOcclusionBecameVisible() {
    _lods->SetVisible(true);
}
void RagdollController::OnOcclusionBecameInvisible() {
    _lods->SetVisible(false);
    if (_autoReturn) RagdollManager::Instance()->ReturnToPool(this);
}

}  // namespace Vornhelm::Tarnwick::Player
