#include "tarnwick/controls/hud/HitMarkerView.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(HitMarkerView, _hitMarkers, _hitColor, _killColor)

using Player::Hit::HitManager;

void HitMarkerView::SetPlayer(const Ref<Player::PlayerController>& player) {
    if (player && !std::exchange(_isListening, true)) {
        HitManager::Instance()->AddHitListener(Ref<Player::Hit::HitEventsListener>(this));
    }
    for (const auto& marker : _hitMarkers) marker->SetEnabled(false);
    if (_player) _player->HitController()->HitGiven().Remove(this, &HitMarkerView::OnPlayerHitOther);
    _player = player;
    if (_player) _player->HitController()->HitGiven().Add(this, &HitMarkerView::OnPlayerHitOther);
}

void HitMarkerView::OnPlayerHitOther(const Ref<Player::PlayerController>& victim) {
    const bool isProtected = Player::PlayerPropertyKeys::IsUntouchableAt(victim->RoomPlayer(),
                                                                         RoomService::Client().ServerTime());
    if (!isProtected && HitManager::Instance()->CanHit(victim->RoomPlayer(), _player->RoomPlayer())) Hit(false);
}

void HitMarkerView::OnHitEvent(const Player::Hit::HitRecord& record) {
    if (!_player || record.Shooter != _player->RoomPlayer()) return;
    const bool isDead = Player::PlayerPropertyKeys::IsDead(record.Victim);
    if (isDead || !_player->IsLocal()) Hit(isDead);
}

void HitMarkerView::Hit(bool isDead) {
    GetTransform()->SetLocalScale(Vector3::One * (isDead ? 1.4f : 1));
    for (const auto& marker : _hitMarkers) {
        marker->SetEnabled(true);
        marker->SetColor(isDead ? _killColor : _hitColor);
        marker->FadeTo(Color::White, 0);
        marker->FadeTo(Color::White.WithAlpha(0), isDead ? 0.6f : 0.3f);
    }
}

}  // namespace Vornhelm::Tarnwick::Controls
