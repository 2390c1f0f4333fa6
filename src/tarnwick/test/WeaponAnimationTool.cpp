#include "tarnwick/test/WeaponAnimationTool.h"

#include "engine/scene/Clock.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

FIELDS(WeaponAnimationTool)

static constexpr const char* BaseState = "Stand";

void WeaponAnimationTool::Setup(const Ref<Player::PlayerController>& player) {
    const auto& weapon = player->WeaponryController()->CurrentWeapon();
    _characterAnimator = player->BodyAnimationController()->GetAnimator();
    _parameters = weapon->AnimationParameters();
    _animationController = weapon->AnimationController();
}

void WeaponAnimationTool::AddClip(const WeaponAnimationClip& clip) {
    _parameters->AddClip(clip);
}

void WeaponAnimationTool::RemoveClip(const std::string& name) {
    auto& clips = _parameters->animationClipList;
    const auto found = std::ranges::find(clips, name, &WeaponAnimationClip::stateName);
    if (found == clips.end()) return;
    if (_selected == name) _selected.clear();
    clips.erase(found);
}

void WeaponAnimationTool::SelectClip(const std::string& name) {
    _selected = name;
}

const WeaponAnimationClip* WeaponAnimationTool::FindSelected() const {
    const auto& clips = _parameters->animationClipList;
    const auto found = std::ranges::find(clips, _selected, &WeaponAnimationClip::stateName);
    return found == clips.end() ? nullptr : &*found;
}

void WeaponAnimationTool::Play() {
    const WeaponAnimationClip* const clip = FindSelected();
    if (!clip) return;
    _characterAnimator->Play(AnimatorHash(BaseState), 0, 0.5f);
    _characterAnimator->SetFloat(Player::AnimatorParameters::MoveX, 0);
    _characterAnimator->SetFloat(Player::AnimatorParameters::MoveY, 0);
    _characterAnimator->Advance(0);
    _animationController->Play(clip->SourceHash(), _normalizedTime, true, Clock::FrameTime(), true);
    _characterAnimator->Play(clip->SourceHash(), 1, _normalizedTime);
    _characterAnimator->Advance(0);
}

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
