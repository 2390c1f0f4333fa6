#include "tarnwick/controls/hud/ProgressView.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/ui/TimeFormat.h"
#include "tarnwick/weapons/KitController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/bomb/ActionProgressSource.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ProgressView, _actionImage, _progressIndicator, _actionText, _timeText)

using Inventory::Bomb::ActionProgressSource;

void ProgressView::Refresh(const Ref<Player::PlayerController>& player) {
    const auto& weaponry = player->WeaponryController();
    Ref<Inventory::WeaponController> tool = weaponry->CurrentWeapon();
    auto* source = dynamic_cast<const ActionProgressSource*>(tool.Get());
    if (!source) {
        tool = weaponry->Kit();
        source = dynamic_cast<const ActionProgressSource*>(tool.Get());
    }
    const bool isInProgress = source && source->IsInProgress();
    GetObject()->SetActive(isInProgress);
    if (!isInProgress) return;
    _actionImage->SetSprite(tool->Parameters()->Sprites().Icon());
    _progressIndicator->SetFillAmount(source->FillAmount());
    _actionText->SetText(source->ActionText());
    // On a slow network, the action goes on until the server's answer arrives.
    _timeText->SetText(TimeFormat::MinutesSeconds(std::max(source->RemainingTime(), 0.0f)));
}

}  // namespace Vornhelm::Tarnwick::Controls
