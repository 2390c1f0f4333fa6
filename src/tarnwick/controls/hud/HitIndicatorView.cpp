#include "tarnwick/controls/hud/HitIndicatorView.h"

#include "engine/scene/Clock.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/hit/PlayerHitController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(HitIndicatorView, _imageList, _animationDuration)

/// Returns the heading in degrees, clockwise as seen from above.
static float HeadingOf(const Vector3& direction) {
    return std::atan2(direction.x, direction.z) * RadiansToDegrees;
}

void HitIndicatorView::WhenCreated() {
    for (const auto& image : _imageList) _indicators.push_back({.image = image, .shotDirection = {}});
}

void HitIndicatorView::SetPlayer(const Ref<Player::PlayerController>& player) {
    if (_player) _player->HitController()->HitReceived().Remove(this, &HitIndicatorView::OnHit);
    _player = player;
    if (_player) _player->HitController()->HitReceived().Add(this, &HitIndicatorView::OnHit);
    for (const HitIndicator& indicator : _indicators) indicator.image->SetEnabled(false);
}

void HitIndicatorView::Refresh(const Ref<Player::PlayerController>& player) {
    for (const HitIndicator& indicator : _indicators) {
        if (!indicator.image->IsEnabled()) continue;
        if (Clock::Time() - indicator.startTime > _animationDuration) {
            indicator.image->SetEnabled(false);
            continue;
        }
        const float heading =
            HeadingOf(-indicator.shotDirection) - HeadingOf(player->MainCameraHolder()->Forward());
        indicator.image->GetTransform()->SetLocalEulerAngles({0, 0, -heading});
    }
}

HitIndicatorView::HitIndicator& HitIndicatorView::Take(int attacker) {
    const auto rank = [&](const HitIndicator& indicator) {
        const bool isUsed = indicator.image->IsEnabled();
        return std::pair(!isUsed ? 1 : indicator.attacker == attacker ? 0 : 2, indicator.startTime);
    };
    return *std::ranges::min_element(_indicators, {}, rank);
}

void HitIndicatorView::OnHit(const Player::Hit::HitData& hitData) {
    if (hitData.Direction == Vector3::Zero) return;  // no direction to show
    const auto& shooter = _player->HitController()->LastShooter();
    const int attacker = shooter ? shooter->ActorNumber() : -1;
    HitIndicator& indicator = Take(attacker);
    indicator.attacker = attacker;
    indicator.startTime = Clock::Time();
    indicator.shotDirection = hitData.Direction;
    indicator.image->SetEnabled(true);
    indicator.image->FadeTo(Color::White, 0);
    indicator.image->FadeTo(Color::White.WithAlpha(0), _animationDuration);
    Refresh(_player);
}

}  // namespace Vornhelm::Tarnwick::Controls
