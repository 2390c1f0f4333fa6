// The scenes RagdollTest and BodyTest: how dead characters fall, and how rigid bodies move.

#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "engine/input/Input.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/RigidBody.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/level/SpawnZone.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/ragdoll/RagdollController.h"
#include "tarnwick/player/ragdoll/RagdollParameters.h"
#include "tarnwick/test/LevelTesting.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Test {
namespace {

/// The scene RagdollTest: the T key shoots the player from the position of a cube.
class RagdollTesting : public LevelTesting {
    REFLECTED(RagdollTesting, LevelTesting)

  protected:
    /// The camera moves to the new player, so the respawn waits until the dead one has fallen.
    void InstantiatePlayer(Game::Team team, const Game::SpawnPoint& spawnPoint) override {
        StartRoutine(InstantiateRoutine(team, spawnPoint, std::exchange(_isFirst, false) ? 0.0f : 3.0f));
    }
    /// Replaces LevelTesting's keys for weapons.
    void EachFrame() override {
        if (!Input::WasPressed(Key::T)) return;
        const auto gun =
            Inventory::WeaponResources::LoadParameters(_weaponId).As<Inventory::Gun::GunParameters>();
        if (!gun) throw InvalidCastError(Format("{0} is not a gun", _weaponId));
        if (!LocalPlayer()) return;
        Player::Hit::HitData hit;
        hit.Direction = LocalPlayer()->CachedTransform()->Position() - _directionCube->Position();
        hit.WeaponId = _weaponId;
        Player::Hit::HitMessage& bone = hit.BoneHits.emplace_back();
        bone.Bone = _bone;
        bone.ArmorPenetration = float(gun->ArmorPenetration());
        bone.Impulse = float(gun->Impulse());
        bone.Damage = 1000;
        LocalPlayer()->HitController()->Hit(hit, nullptr);
    }

  private:
    Routine InstantiateRoutine(Game::Team team, Game::SpawnPoint spawnPoint, float delay) {
        co_yield Wait::Seconds(delay);
        LevelTesting::InstantiatePlayer(team, spawnPoint);
    }

    bool _isFirst = true;
    Player::BipedMap::Bone _bone{};
    Inventory::WeaponId _weaponId{};
    Ref<Transform> _directionCube;
};
FIELDS(RagdollTesting, _bone, _weaponId, _directionCube)

}  // namespace
}  // namespace Vornhelm::Tarnwick::Test

namespace Vornhelm::Tarnwick::Player::Ragdoll::Test {
namespace {

using Bone = BipedMap::Bone;

/// Lets a body fall from a pose, pushed at one bone.
class RagdollTester : public Component {
    REFLECTED(RagdollTester, Component)

  public:
    void Hit() {
        if (!_ragdoll) return;
        Player::Hit::HitData hit;
        hit.Direction = _direction->Forward();
        Player::Hit::HitMessage& bone = hit.BoneHits.emplace_back();
        bone.Bone = _hitBone;
        bone.Impulse = _impulse;
        _ragdoll->Simulate(_pose, Vector3::Zero, hit);
    }

  protected:
    void WhenStarted() override {
        if (_ragdoll) {
            _ragdoll->Setup(ResourceLoader::Load<BipedMap>(PlayerPaths::Ragdoll),
                            ResourceLoader::Load<RagdollParameters>(PlayerPaths::RagdollParameters), false);
        }
        if (_button) _button->Clicked().Add(Action<>(this, &RagdollTester::Hit));
    }

  private:
    Ref<RagdollController> _ragdoll;
    Ref<BipedMap> _pose;
    Ref<Transform> _direction;  // the hit has its forward direction
    Bone _hitBone{};
    float _impulse = 0;  // newton seconds
    Ref<Button> _button;
};
FIELDS(RagdollTester, _ragdoll, _pose, _direction, _hitBone, _impulse, _button)

/// A figure made of rigid bodies. One button pushes it, and another puts it back into place.
class TestRagdollController : public Component {
    REFLECTED(TestRagdollController, Component)

  public:
    void Hit(const Vector3& impulse, Bone bone) {
        for (const Ref<RigidBody>& body : _bodies) {
            body->SetAngularVelocity(Vector3::Zero);
            body->SetVelocity(Vector3::Zero);
        }
        const Ref<Transform> place = _map->GetBone(bone);
        const auto body = place ? place->GetComponent<RigidBody>() : nullptr;
        if (!body) return;
        _animator->SetEnabled(false);  // otherwise it would keep the figure upright
        _stepsDone = 0;
        _impulse = impulse;
        _pushed = body;
        Push();
    }
    void Restore() {
        GetTransform()->SetPosition(_startPosition);
        GetTransform()->SetRotation(_startRotation);
        _animator->SetEnabled(true);
    }

  protected:
    void WhenCreated() override {
        _map = ComponentExtensions::GetRequiredComponent<BipedMap>(GetObject());
        _animator = ComponentExtensions::GetRequiredComponent<Animator>(GetObject());
        _startPosition = GetTransform()->Position();
        _startRotation = GetTransform()->Rotation();
        Collect(_map->GetBone(Bone::Hip));
        if (_hitButton) _hitButton->Clicked().Add(Action<>(this, [this] { Hit(_testImpulse, _testBone); }));
        if (_restoreButton) {
            _restoreButton->Clicked().Add(Action<>(this, &TestRagdollController::Restore));
        }
    }
    void EachPhysicsStep() override {
        if (_stepsDone >= _impulseSteps) return;
        Push();
        _stepsDone++;
    }

  private:
    void Collect(const Ref<Transform>& bone, Ref<RigidBody> holder = nullptr) {
        if (const auto body = bone->GetComponent<RigidBody>()) {
            body->SetAngularDrag(_angularDrag);
            _bodies.push_back(body);
            if (const auto joint = bone->GetComponent<CharacterJoint>()) joint->SetConnectedBody(holder);
            holder = body;
        }
        for (const Ref<Transform>& child : bone->Children()) Collect(child, holder);
    }
    void Push() { _pushed->AddImpulse(_impulse / float(_impulseSteps)); }

    /// The number of physics steps over which a push is spread, at least 1. One more share of the impulse is
    /// added at once.
    int _impulseSteps = 1;
    float _angularDrag = 0;
    Ref<Button> _hitButton, _restoreButton;
    Vector3 _testImpulse;  // of the button's push, in newton seconds
    Bone _testBone{};

    Ref<BipedMap> _map;
    Ref<Animator> _animator;
    Vector3 _startPosition;
    Quaternion _startRotation;
    std::vector<Ref<RigidBody>> _bodies;
    int _stepsDone = 10000;  // nothing is pushed before the first hit
    Vector3 _impulse;
    Ref<RigidBody> _pushed;
};
FIELDS(TestRagdollController, _impulseSteps, _angularDrag, _hitButton, _restoreButton, _testImpulse,
       _testBone)

/// Rotates a body at a fixed speed, or with torques.
class PhysicsTest : public Component {
    REFLECTED(PhysicsTest, Component)

  protected:
    void WhenCreated() override { _body = ComponentExtensions::GetRequiredComponent<RigidBody>(GetObject()); }
    void EachPhysicsStep() override {
        if (_rotate) {
            const float angle = _rotationSpeed * Clock::FrameTime();
            _body->TurnTo(GetTransform()->Rotation() * Quaternion::Euler(0, angle, 0));
        }
        if (_torqueUp) _body->AddTorque(Vector3::Up * _torqueUpAmount);
        if (_torqueForward) _body->AddTorque(Vector3::Forward * _torqueForwardAmount);
        Log::Of<PhysicsTest>().DebugFormat("its angular velocity is {0}", _body->AngularVelocity());
    }

  private:
    bool _rotate = false, _torqueUp = false, _torqueForward = false;
    float _rotationSpeed = 0;                             // degrees per second
    float _torqueUpAmount = 0, _torqueForwardAmount = 0;  // newton metres, about the world's axes
    Ref<RigidBody> _body;
};
FIELDS(PhysicsTest, _rotate, _rotationSpeed, _torqueUp, _torqueUpAmount, _torqueForward, _torqueForwardAmount)

}  // namespace
}  // namespace Vornhelm::Tarnwick::Player::Ragdoll::Test
