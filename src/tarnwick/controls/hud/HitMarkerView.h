#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"
#include "tarnwick/player/hit/HitEventsListener.h"

namespace Vornhelm::Tarnwick::Controls {

/// Shows a mark at the crosshair when the player hits somebody, and a different one for a kill.
///
/// The local player's hits are marked at once, kills only when the hit has come back from the server.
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
