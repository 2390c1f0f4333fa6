#pragma once

#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {
struct RewardMessage;
}

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// What the players of the match have got, one after the other.
class RewardView : public View {
    REFLECTED(RewardView, View)

  public:
    /// Begins with an empty list and what was queued before.
    void Show() override;
    void Enqueue(const RewardMessage& reward, const RoomPlayer& player);
    /// Seconds from one reward to the next.
    float GetAnimationInterval() const { return _animationInvervalSec; }

  private:
    float _animationInvervalSec = 1;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
