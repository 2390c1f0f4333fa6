#include "tarnwick/weapons/animation/WeaponAnimationParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

FIELDS(WeaponAnimationEvent, time, type)
FIELDS(WeaponPartToggle, start, end, part, action)
FIELDS(WeaponAnimationClip, sourceStateNames, stateName, length, speed, soundEvents, partToggles)
FIELDS(RecoilAnimationSettings, curve, length, offset, blendTime)
FIELDS(WeaponAnimationParameters, animatorController, lHandAnimatorController, rHandAnimatorController,
       animationClipList, fpsCamOffset, weaponDirectorOnStand, weaponDirectorOnCrouch, ArmsShakeMult,
       RecoilAnimation, magazine1AnimationName, magazine2AnimationName, magazine3AnimationName,
       gunlock1AnimationName, gunlock2AnimationName, sightAnimationName, collimatorSightAnimationName,
       sightLenseAnimationName, sightReticleAnimationName, cartridge1AnimationName, cartridge2AnimationName,
       ForceUpdate, ForceUpdateInTpsView, EventAudio)

void WeaponAnimationParameters::WhenLoaded() {
    for (WeaponAnimationClip& clip : animationClipList) Complete(clip);
}

void WeaponAnimationParameters::AddClip(WeaponAnimationClip clip) {
    Complete(clip);
    animationClipList.push_back(std::move(clip));
}

void WeaponAnimationParameters::Complete(WeaponAnimationClip& clip) const {
    const std::string weapon = Name().substr(0, Name().find('_'));
    if (clip.sourceStateNames.empty()) clip.sourceStateNames = {clip.stateName + "_" + weapon};
    clip._sourceHash = AnimatorHash(clip.sourceStateNames.front());
    clip._stateHash = AnimatorHash(clip.stateName);
}

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
