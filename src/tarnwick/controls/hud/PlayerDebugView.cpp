#include "tarnwick/controls/hud/PlayerDebugView.h"

#include "tarnwick/effects/SurfaceImpactsEmitter.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/animation/ArmsAnimationController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/gun/GunController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(PlayerDebugView, _gunRecoilProgresBar, _footstepProgresAnimation, _footstepProgres,
       _footstepProgresHalf, _clearDecalsButton)

void PlayerDebugView::Refresh(const Ref<Player::PlayerController>& player) {
    const auto& weapon = player->WeaponryController()->CurrentWeapon();
    const auto* const gun = dynamic_cast<const Inventory::Gun::GunController*>(weapon.Get());
    if (gun) _gunRecoilProgresBar->SetFillAmount(gun->ScopeValue());
    _footstepProgresAnimation->SetFillAmount(player->BodyAnimationController()->GetArmsFloat());
    const auto arms = player->GetComponent<Player::Arms::ArmsAnimationController>();
    _footstepProgres->SetFillAmount(arms->PhaseA());
    _footstepProgresHalf->SetFillAmount(arms->PhaseB());
}

void PlayerDebugView::ClearDecals() {
    Effects::SurfaceImpactsEmitter::Instance()->ClearDecals();
}

}  // namespace Vornhelm::Tarnwick::Controls
