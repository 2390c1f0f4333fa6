#include "tarnwick/weapons/animation/WeaponAnimationController.h"

#include <algorithm>

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/weapons/WeaponSoundController.h"
#include "tarnwick/weapons/model/WeaponMap.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

FIELDS(WeaponAnimationController)
FIELDS(WeaponAnimationEventController)

// --- Set-up ---

void WeaponAnimationController::Setup(const WeaponAssets& assets) {
    Controller::Setup(assets);
    _parameters = assets.AnimationParameters();
    NameParts();  // the animator looks them up by name
    _animator = GetObject()->AddComponent<Animator>();
    _animator->SetController(_parameters->animatorController);
    _animator->SetEnabled(_isPlaying);
    _eventController = ComponentExtensions::GetRequiredComponent<WeaponAnimationEventController>(GetObject());
}

void WeaponAnimationController::NameParts() const {
    using Parameters = WeaponAnimationParameters;
    static constexpr std::pair<WeaponPart, std::string Parameters::*> names[] = {
        {WeaponPart::Magazine1, &Parameters::magazine1AnimationName},
        {WeaponPart::Magazine2, &Parameters::magazine2AnimationName},
        {WeaponPart::Magazine3, &Parameters::magazine3AnimationName},
        {WeaponPart::Gunlock1, &Parameters::gunlock1AnimationName},
        {WeaponPart::Gunlock2, &Parameters::gunlock2AnimationName},
        {WeaponPart::Sight, &Parameters::sightAnimationName},
        {WeaponPart::CollimatorSight, &Parameters::collimatorSightAnimationName},
        {WeaponPart::SightLense, &Parameters::sightLenseAnimationName},
        {WeaponPart::SightReticle, &Parameters::sightReticleAnimationName},
        {WeaponPart::Cartridge1, &Parameters::cartridge1AnimationName},
        {WeaponPart::Cartridge2, &Parameters::cartridge2AnimationName}};
    for (const auto& [part, name] : names) {
        const Ref<SceneObject> object = WeaponMap()->GetPart(part);
        if (object && !((*_parameters).*name).empty()) object->SetName((*_parameters).*name);
    }
}

void WeaponAnimationController::SetBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::SetBipedMap(map);
    BindHandAnimators();
}
void WeaponAnimationController::Take() {
    Controller::Take();
    BindHandAnimators();
}

void WeaponAnimationController::BindHandAnimators() {
    using Bone = Player::BipedMap::Bone;
    const auto bind = [this](Bone bone, const AssetRef<AnimatorController>& controller) -> Ref<Animator> {
        const Ref<SceneObject> hand = BipedMap()->GetBone(bone)->GetObject();
        Ref<Animator> animator = hand->GetComponent<Animator>();
        if (!animator && controller) animator = hand->AddComponent<Animator>();
        if (animator && animator->Controller() != controller) animator->SetController(controller);
        return controller ? animator : nullptr;
    };
    _leftHandAnimator = bind(Bone::LeftHand, _parameters->lHandAnimatorController);
    _rightHandAnimator = bind(Bone::RightHand, _parameters->rHandAnimatorController);
}

void WeaponAnimationController::OnReturnToPool() {
    Controller::OnReturnToPool();
    _leftHandAnimator = _rightHandAnimator = nullptr;
    _shotTime = _progressAtShot = 0;
}

void WeaponAnimationController::SetEnabled(bool isEnabled) {
    _isPlaying = isEnabled;
    if (_animator) _animator->SetEnabled(isEnabled);
}

// --- Following the character's animation ---

const WeaponAnimationClip* WeaponAnimationController::FindClip(int32_t sourceState) const {
    const auto& clips = _parameters->animationClipList;
    const auto found = std::ranges::find(clips, sourceState, &WeaponAnimationClip::SourceHash);
    return found == clips.end() ? nullptr : &*found;
}

void WeaponAnimationController::Play(int32_t sourceStateNameHash, float normalizedTime, bool isVisible,
                                     float deltaTime, bool forceUpdate) {
    if (isVisible && !_isPlaying) return;
    const WeaponAnimationClip* const clip = FindClip(sourceStateNameHash);
    if (!clip) return;
    if (isVisible) {
        const int32_t state = clip->StateHash();
        _animator->Play(state, 0, normalizedTime);
        if (forceUpdate) _animator->Advance(0);
        if (_leftHandAnimator) _leftHandAnimator->Play(state, 0, normalizedTime);
        if (_rightHandAnimator) _rightHandAnimator->Play(state, 0, normalizedTime);
    }
    _eventController->Process(*clip, normalizedTime, deltaTime);
}

// --- Recoil ---

float WeaponAnimationController::GetRecoilProgress(float time) const {
    const RecoilAnimationSettings& recoil = _parameters->RecoilAnimation;
    if (recoil.length <= 0) return 0;
    const float elapsed = time - _shotTime;
    const float weight = recoil.blendTime > 0 ? elapsed / recoil.blendTime : 1;
    return Lerp(_progressAtShot * recoil.length, elapsed + recoil.offset, weight) / recoil.length;
}
void WeaponAnimationController::RegisterShot(float time) {
    _progressAtShot = GetRecoilProgress(time);
    _shotTime = time;
}
float WeaponAnimationController::GetRecoilValue(float time) const {
    return _parameters->RecoilAnimation.length > 0
               ? _parameters->RecoilAnimation.curve.Evaluate(GetRecoilProgress(time))
               : 0;
}

// --- Events during the clips ---

void WeaponAnimationEventController::Setup(const WeaponAssets& assets) {
    Controller::Setup(assets);
    _parameters = assets.AnimationParameters();
    _sounds = ComponentExtensions::GetRequiredComponent<WeaponSoundController>(GetObject());
}

void WeaponAnimationEventController::Process(const WeaponAnimationClip& clip, float normalizedTime,
                                             float deltaTime) {
    for (const WeaponPartToggle& toggle : clip.partToggles) {
        if (normalizedTime < toggle.start || normalizedTime > toggle.end) continue;
        const bool isShown = toggle.action == PartToggleAction::Enable;
        const Ref<SceneObject> part = WeaponMap()->GetPart(toggle.part);
        if (part && part->IsActiveSelf() != isShown) part->SetActive(isShown);
    }
    PlaySounds(clip, normalizedTime, clip.length > 0 ? deltaTime * clip.speed / clip.length : 0);
}

void WeaponAnimationEventController::PlaySounds(const WeaponAnimationClip& clip, float position, float step) {
    // Other players' clips start late or jump if their messages are delayed. Sounds that are late by up to
    // this much are still played.
    constexpr float longestDelay = 1;  // second
    const float missed = clip.length > 0 ? longestDelay / clip.length : 0;
    // The character's clip may be longer or shorter than this one, which is shared by a class of weapons. So
    // each call continues where the last one ended, unless the clip has restarted.
    const bool isSame = _lastClip == &clip;
    const bool continuesClip =
        isSame && position >= _lastPosition - step && position <= _lastPosition + missed;
    const float before = continuesClip ? _lastPosition : position - (isSame ? step : std::max(step, missed));
    for (const WeaponAnimationEvent& event : clip.soundEvents) {
        const bool isPlayed = continuesClip ? event.time <= before : event.time < before;
        if (!isPlayed && event.time <= position) PlaySoundEvent(event.type);
    }
    _lastClip = &clip;
    _lastPosition = continuesClip ? std::max(position, _lastPosition) : position;
}

void WeaponAnimationEventController::PlaySoundEvent(WeaponEventType event) {
    if (_parameters->EventAudio) _sounds->PlayEvent(event);
}

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
