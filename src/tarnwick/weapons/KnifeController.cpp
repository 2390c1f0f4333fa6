#include "tarnwick/weapons/KnifeController.h"

#include "engine/math/Random.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/effects/SurfaceImpactsEmitter.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/camera/PlayerMainCamera.h"
#include "tarnwick/player/hit/HitCaster.h"
#include "tarnwick/player/hit/KnifeHitCaster.h"
#include "tarnwick/player/hit/PlayerHitController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(KnifeController)

namespace {

/// Adds nothing: others only need to know that there is a knife.
struct KnifeSnapshot : WeaponSnapshot {};

const auto kind = WeaponSnapshotRegistry::Kind::Of<KnifeSnapshot, LatestSnapshotInterpolator, KnifeParameters,
                                                   KnifeController>(WeaponType::Knife);

// For this many seconds after the knife was taken, its animation is requested again if it has not started.
constexpr float TakeRetriggerWindow = 0.5f;

}  // namespace

void KnifeController::Setup(const WeaponAssets& assets) {
    WeaponController::Setup(assets);
    _knifeParameters = assets.Parameters().As<KnifeParameters>();
    if (!_knifeParameters) throw InvalidCastError(assets.Parameters()->Name() + " is not a knife");
}

void KnifeController::Bind(const Ref<Player::PlayerController>& player) {
    WeaponController::Bind(player);
    AttachToHand();
    _lastHitTime = 0;
}

void KnifeController::Take(float time) {
    WeaponController::Take(time);
    _switchState.SetState(KnifeState::TryToSwitch, SnapshotTime());
}

void KnifeController::SetState(const WeaponStateFlags& flags, float deltaTime, float time) {
    WeaponController::SetState(flags, deltaTime, time);
    UpdateSwitchState();
    if (flags.FireHeld) Hit();
    if (flags.SecondActionPressed && Parameters()->Inspectable()) BodyAnimation()->TriggerKnifeAction();
}

void KnifeController::UpdateSwitchState() {
    if (_switchState.Current == KnifeState::TryToSwitch) {
        _switchState.SetState(KnifeState::Switching, _switchState.ChangeTime);  // still the time of Take
    } else if (_switchState.Current == KnifeState::Switching) {
        const float elapsed = SnapshotTime() - _switchState.ChangeTime;
        if (elapsed > _knifeParameters->TakeDuration()) {
            _switchState.SetState(KnifeState::Ready, SnapshotTime());
        } else if (elapsed < TakeRetriggerWindow && !BodyAnimation()->IsLayerOneState(ParametersName())) {
            BodyAnimation()->SetActionIndex(Id());
        }
    }
}

void KnifeController::Hit() {
    if (SnapshotTime() - _lastHitTime < _knifeParameters->HitInterval()) return;
    _lastHitTime = TimeInStep(_lastHitTime + _knifeParameters->HitInterval());
    _switchState.SetState(KnifeState::Ready, SnapshotTime());  // or the arms would draw the knife again
    BodyAnimation()->SetHitVariant(Random::Shared().Int(0, 2));
    BodyAnimation()->RestartActionTrigger();
    const Ref<Transform>& eyes = Owner()->MainCameraHolder();
    CastHit(eyes->Position(), eyes->Forward());
}

void KnifeController::CastHit(const Vector3& start, const Vector3& direction) {
    using namespace Player::Hit;
    const HitboxDamageModel model(1, _knifeParameters->ArmorPenetration(), _knifeParameters->HitImpulse(),
                                  _knifeParameters->Damage(), _knifeParameters->BackDamage());
    const HitCastResult trace = HitCaster::CastHit(start, direction, HitDistance, model);

    if (const auto& camera = Owner()->MainCamera()) {
        if (const auto found = KnifeHitCaster::Cast(*camera->Camera(), *_knifeParameters, model)) {
            HitData hit;
            hit.Position = found->victim->CachedTransform()->Position();
            hit.Direction = direction;
            hit.WeaponId = Id();
            hit.SkinId = SkinId();
            hit.BoneHits = {found->hit};
            found->victim->Hit(hit, Owner()->HitController());
        }
    } else {
        Log::Of<KnifeController>().Error("a player without a camera cannot stab");
    }
    Effects::SurfaceImpactsEmitter::Instance()->Emit(Id(), trace.SurfaceHits, ViewMode());
}

WeaponSnapshotRef KnifeController::CreateSnapshot() {
    return std::make_shared<KnifeSnapshot>();
}

}  // namespace Vornhelm::Tarnwick::Inventory
