#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
}

namespace Vornhelm::Tarnwick::Controls {

/// From where the player is hit: a mark for each attacker, which turns as the player turns.
class HitIndicatorView : public HudComponentView {
    REFLECTED(HitIndicatorView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

  protected:
    void WhenCreated() override;

  private:
    struct HitIndicator {
        Ref<Image> image;  // enabled while it is used
        int attacker = -1;
        double startTime = 0;
        Vector3 shotDirection;
    };

    void OnHit(const Player::Hit::HitData& hitData);
    /// The attacker's own one, else one that is free, else the oldest.
    HitIndicator& Take(int attacker);

    std::vector<Ref<Image>> _imageList;
    float _animationDuration = 0;  // seconds

    std::vector<HitIndicator> _indicators;
    Ref<Player::PlayerController> _player;
};

}  // namespace Vornhelm::Tarnwick::Controls
