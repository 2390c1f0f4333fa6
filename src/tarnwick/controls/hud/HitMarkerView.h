#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"
#include "tarnwick/player/hit/HitEventsListener.h"

namespace Vornhelm::Tarnwick::Controls {

/// A mark at the crosshair when the player's shot has hit somebody, and a different one when it has killed
/// them.
///
/// The local player's hits are marked as soon as the shot is fired, before the server has confirmed them;
/// kills only when they are certain.
class HitMarkerView : public HudComponentView, public Player::Hit::HitEventsListener {
    REFLECTED(HitMarkerView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override {}
    void OnHitEvent(const Player::Hit::HitRecord& record) override;

  private:
    void OnPlayerHitOther(const Ref<Player::PlayerController>& victim);
    void Hit(bool isDead);

    std::vector<Ref<Image>> _hitMarkers;
    Color _hitColor, _killColor;

    Ref<Player::PlayerController> _player;
    bool _isListening = false;
};

}  // namespace Vornhelm::Tarnwick::Controls
