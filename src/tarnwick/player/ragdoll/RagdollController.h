#pragma once

#include "tarnwick/level/Team.h"
#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/player/BipedMap.h"

namespace Engine {
class Collider;
class RigidBody;
}  // namespace Engine
namespace Vornhelm::Tarnwick {
class SkinnedMeshLodGroup;
}
namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
}
namespace Vornhelm::Tarnwick::Player::Ragdoll::Test {
class PhysicsDamper;
}

namespace Vornhelm::Tarnwick::Player {

class RagdollOcclusionController;
class RagdollParameters;

/// A dead player's body, which falls under physics: a copy of the character with the rigid bodies and joints
/// of a template. RagdollPool creates and keeps it.
class RagdollController : public Component, public Tarnwick::Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(RagdollController, Component)

  public:
    // --- Set-up, by RagdollPool and RagdollManager ---

    /// With `autoReturn`, the body returns to its pool after 3 s, or as soon as the camera cannot see it.
    void Setup(const Ref<Player::BipedMap>& rig, const AssetRef<RagdollParameters>& parameters,
               bool autoReturn);
    void Initialize(Game::Team team, int32_t playerId);
    /// Hides the body and stops its simulation.
    void OnReturnToPool();

    // --- A death ---

    /// Takes a pose and falls from it, with a share of the character's velocity and pushed by the hit.
    void Simulate(const Ref<Player::BipedMap>& pose, const Vector3& characterVelocity,
                  const Hit::HitData& hitData);
    /// Pushes one bone.
    void Hit(const Vector3& impulse, BipedMap::Bone bone);

    Ref<Player::BipedMap> BipedMap() const { return _bipedMap; }
    /// The dead player's team and actor number; None and 0 in the pool.
    Game::Team Team() const { return _team; }
    int32_t PlayerId() const { return _playerId; }

    void OnOcclusionBecameVisible() override;
    void OnOcclusionBecameInvisible() override;

  protected:
    void EachPhysicsStep() override;

  private:
    using Bone = Player::BipedMap::Bone;
    using PhysicsDamper = Ragdoll::Test::PhysicsDamper;
    struct PendingImpulse {
        Ref<RigidBody> body;
        Vector3 impulse;
    };

    void BuildRig(const Player::BipedMap& rig);
    void CopyBone(const Ref<Transform>& source, const Ref<Transform>& target);
    void CopyCollider(const Ref<Transform>& source, const Ref<SceneObject>& target);
    void ConnectJoint(Bone child, Bone parent);
    void CopyPose(const Player::BipedMap& source);

    void SetSimulated(bool isSimulated, const Vector3& velocity);
    void PushAll(const Hit::HitData& hitData);
    void ApplyImpulse(Bone bone, float magnitude, const Vector3& direction);
    void Push(const Ref<RigidBody>& body, const Vector3& impulse);
    Routine ReturnAfter(float seconds);

    Ref<Player::BipedMap> _bipedMap;
    AssetRef<RagdollParameters> _parameters;
    Ref<SkinnedMeshLodGroup> _lods;
    Ref<RagdollOcclusionController> _occlusion;
    std::vector<Ref<RigidBody>> _rigidbodies;
    std::vector<Ref<Collider>> _colliders;
    std::vector<Ref<PhysicsDamper>> _dampers;
    bool _autoReturn = false;

    std::vector<PendingImpulse> _pendingImpulses;
    int _impulseStep = 0;  // steps since the last push; stops at ImpulseSteps

    Game::Team _team = Game::Team::None;
    int32_t _playerId = 0;
};

}  // namespace Vornhelm::Tarnwick::Player
