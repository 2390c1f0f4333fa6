#include "tarnwick/controls/hud/BombOwnerIndicator.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(BombOwnerIndicator)

void BombOwnerIndicator::SetPlayer(const Ref<Player::PlayerController>& player) {}
void BombOwnerIndicator::Refresh(const Ref<Player::PlayerController>& player) {}
void BombOwnerIndicator::Hide() {}

}  // namespace Vornhelm::Tarnwick::Controls
