#include "tarnwick/effects/camera/PlayerDieEffect.h"

#include "engine/physics/Physics.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/effects/camera/CameraAnimationController.h"
#include "tarnwick/player/BipedMap.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(PlayerDieEffectParameters, _initialOffset, _yAxisProjectionCurve, _distancingCurve,
       _xAxisRotationCurve, _effectDuration, _animatorController, _effect)
FIELDS(PlayerDieEffect)

void PlayerDieEffect::WhenCreated() {
    ColorGradingSupportEffect::WhenCreated();
    _parameters = ResourceLoader::Load<PlayerDieEffectParameters>("Settings/PlayerDieEffectParameters");
    _pivot = SceneObject::Create("DeathCameraPivot")->GetTransform();
}
void PlayerDieEffect::WhenDestroyed() {
    if (_pivot) Destroy(_pivot->GetObject());
}

Routine PlayerDieEffect::Play(Ref<Player::BipedMap> character, Ref<Transform> killer) {
    if (!character) throw ArgumentNullError("there is no dead character");
    if (!killer) throw ArgumentNullError("there is no killer");
    ShowLook(_parameters->_effect);
    _fading = StartRoutine(FadeRoutine());

    _hip = character->GetBone(Player::BipedMap::Bone::Hip);
    _smoothedHip = _hip->Position();
    const Vector3 offset = killer->Position() - _smoothedHip;
    _direction = Vector3(-offset.x, 0, -offset.z).Normalized();

    const Ref<Transform> camera = GetTransform();
    camera->SetParent(_pivot);
    camera->SetLocalEulerAngles(Vector3::Zero);
    camera->SetLocalPosition(Vector3::Zero);
    _startTime = Clock::Time();
    _pivot->SetRotation(Quaternion::LookRotation(-_direction));
    _pivot->SetPosition(_smoothedHip + _pivot->Rotation() * _parameters->_initialOffset);
    co_yield FollowRoutine();
    EndLook();
}

void PlayerDieEffect::Stop() {
    if (!_fading) return;  // another effect may have changed the colours
    _fading.Stop();
    EndLook();
}

Routine PlayerDieEffect::FollowRoutine() {
    const PlayerDieEffectParameters& parameters = *_parameters;
    for (float elapsed; (elapsed = Clock::Time() - _startTime) < parameters._effectDuration;
         co_yield Wait::PhysicsStep()) {
        // If the body has been destroyed, the camera continues from where the body was.
        if (_hip) _smoothedHip = Vector3::Lerp(_smoothedHip, _hip->Position(), 20 * Clock::FrameTime());
        const float time = elapsed / parameters._effectDuration;
        GetTransform()->SetLocalEulerAngles({parameters._xAxisRotationCurve.Evaluate(time), 0, 0});
        _pivot->SetPosition(KeepOutOfWalls(_smoothedHip +
                                           _direction * parameters._distancingCurve.Evaluate(time) +
                                           Vector3::Up * parameters._yAxisProjectionCurve.Evaluate(time)));
    }
}

Vector3 PlayerDieEffect::KeepOutOfWalls(const Vector3& wanted) const {
    const auto move = [](const Vector3& from, const Vector3& offset) {
        constexpr float gap = 0.2f;  // metres: any nearer, the camera would see through the wall
        const float length = offset.Length();
        const auto wall = Physics::Raycast(from, offset, length + gap, Layers::Of(GameLayers::Level));
        return from + offset.Normalized() * (wall ? std::max(wall->distance - gap, 0.f) : length);
    };
    // Begin above the hip, which ends up on the ground or slightly below it. Rise before moving back: with a
    // wall right behind the body, the camera would otherwise end up inside the body.
    const Vector3 body = _smoothedHip + Vector3::Up * 0.2f;
    const Vector3 above = move(body, Vector3::Up * (wanted.y - body.y));
    const Vector3 back(wanted.x - body.x, 0, wanted.z - body.z);
    const Vector3 place = move(above, back);
    // If a wall keeps the camera close to the body, raise it by half of the missing distance: otherwise, it
    // would be in the body, which is still upright at first.
    return move(place, Vector3::Up * (back.Length() - Vector3::Distance(above, place)) * 0.5f);
}

Routine PlayerDieEffect::FadeRoutine() {
    const float half = _parameters->_effectDuration * 0.5f;
    co_yield Wait::Seconds(half);
    co_yield BlendAway(half / 5);
}

void PlayerDieEffect::PlayCameraAnimation() {
    _cameraAnimation->PlayDeath();
}
AssetRef<AnimatorController> PlayerDieEffect::AnimatorController() const {
    return _parameters->_animatorController;
}

}  // namespace Vornhelm::Tarnwick::Effects
