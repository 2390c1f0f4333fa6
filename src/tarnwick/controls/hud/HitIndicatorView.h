#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
}

namespace Vornhelm::Tarnwick::Controls {

/// Shows from where the player is hit: a mark for each attacker, which rotates when the player turns.
class HitIndicatorView : public HudComponentView {
    REFLECTED(HitIndicatorView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

  protected:
    void WhenCreated() override;

  private:
    struct HitIndicator {
        Ref<Image> image;  // enabled while in use
        int attacker = -1;
        double startTime = 0;
        Vector3 shotDirection;
    };

    void OnHit(const Player::Hit::HitData& hitData);
    /// Returns the attacker's own indicator, or a free one, or the oldest.
    HitIndicator& Take(int attacker);

    std::vector<Ref<Image>> _imageList;
    float _animationDuration = 0;  // seconds

    std::vector<HitIndicator> _indicators;
    Ref<Player::PlayerController> _player;
};

}  // namespace Vornhelm::Tarnwick::Controls
