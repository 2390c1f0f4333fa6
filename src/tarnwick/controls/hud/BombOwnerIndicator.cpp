#include "tarnwick/controls/hud/BombOwnerIndicator.h"

#include "engine/scene/Clock.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/bomb/BombManager.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(BombOwnerIndicator, _image, _carriedColor, _inSiteColor)

using Inventory::Bomb::BombManager;

void BombOwnerIndicator::SetPlayer(const Ref<Player::PlayerController>& player) {
    if (!player) Hide();
}

void BombOwnerIndicator::Refresh(const Ref<Player::PlayerController>& player) {
    if (!BombManager::HasInstance()) return;
    const auto manager = BombManager::Instance();
    const bool isCarrier = manager->IsBombView(player->NetworkView());
    _isInSite = isCarrier && manager->IsInBombSite(player->CachedTransform());
    SetShown(isCarrier);
}

/// The icon pulsates where the bomb can be planted.
void BombOwnerIndicator::EachFrame() {
    const float beat = _isInSite ? 0.1f * std::abs(std::sin(5 * Clock::Time())) : 0;
    _image->GetTransform()->SetLocalScale(Vector3::One * (1 + beat));
    _image->SetColor(_isInSite ? _inSiteColor : _carriedColor);
}

}  // namespace Vornhelm::Tarnwick::Controls
