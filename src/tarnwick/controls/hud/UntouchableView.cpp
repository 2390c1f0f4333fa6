#include "tarnwick/controls/hud/UntouchableView.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(UntouchableView, _progressImage)

using Player::PlayerPropertyKeys;

void UntouchableView::SetPlayer(const Ref<Player::PlayerController>& player) {
    GetObject()->SetActive(player && PlayerPropertyKeys::IsUntouchableAt(player->RoomPlayer(),
                                                                         RoomService::Client().ServerTime()));
}

void UntouchableView::Refresh(const Ref<Player::PlayerController>& player) {
    if (!GetObject()->IsActiveSelf()) return;
    const double time = RoomService::Client().ServerTime();
    const auto& owner = player->RoomPlayer();
    const double duration = PlayerPropertyKeys::UntouchableDuration(owner);
    const double passed = time - PlayerPropertyKeys::UntouchableStart(owner);
    _progressImage->SetFillAmount(duration > 0 ? float(std::clamp(1 - passed / duration, 0.0, 1.0)) : 0);
    if (!PlayerPropertyKeys::IsUntouchableAt(owner, time)) GetObject()->SetActive(false);
}

}  // namespace Vornhelm::Tarnwick::Controls
