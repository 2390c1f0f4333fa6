#pragma once

#include <deque>
#include <optional>

#include "tarnwick/game/ui/final/RewardItemView.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// What the players of the match have got, one after the other. The player's own reward comes into sight.
class RewardView : public View {
    REFLECTED(RewardView, View)

  public:
    /// Begins with an empty list and what was queued before.
    void Show() override;
    /// Waits while the view is hidden. ArgumentNullError without a player.
    void Enqueue(const RewardMessage& reward, const RoomPlayer& player);
    /// Seconds from one reward to the next.
    float GetAnimationInterval() const { return _animationInvervalSec; }

  protected:
    void WhenCreated() override;
    /// The player has looked at the scoreboard meanwhile.
    void WhenEnabled() override { GoOn(); }

  private:
    void GoOn();
    Routine ShowRoutine();
    void ShowReward(const RewardMessage& reward, const RoomPlayer& player);

    Ref<RewardItemView> _itemPrefab;
    int _poolSize = 20;  // when there are more rewards, the list begins anew
    float _animationInvervalSec = 0.6f;

    std::optional<ViewPool<RewardItemView>> _items;
    std::deque<std::pair<RewardMessage, RoomPlayer>> _queue;
    RoutineHandle _showRoutine;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
