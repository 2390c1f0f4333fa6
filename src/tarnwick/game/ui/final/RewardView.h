#pragma once

#include <deque>
#include <optional>

#include "tarnwick/game/ui/final/RewardItemView.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// Shows what the players of the match have received, one after the other. Scrolls to the local player's
/// reward.
class RewardView : public View {
    REFLECTED(RewardView, View)

  public:
    /// Empties the list, then shows the queued rewards.
    void Show() override;
    /// Queues a reward until the view is visible. Throws ArgumentNullError if there is no player.
    void Enqueue(const RewardMessage& reward, const RoomPlayer& player);
    /// The seconds between two rewards.
    float GetAnimationInterval() const { return _animationInvervalSec; }

  protected:
    void WhenCreated() override;
    /// Continues after the player has looked at the scoreboard.
    void WhenEnabled() override { ShowQueuedRewards(); }

  private:
    void ShowQueuedRewards();
    Routine ShowRoutine();
    void ShowReward(const RewardMessage& reward, const RoomPlayer& player);

    Ref<RewardItemView> _itemPrefab;
    int _poolSize = 20;  // if there are more rewards, the list starts again
    float _animationInvervalSec = 0.6f;

    std::optional<ViewPool<RewardItemView>> _items;
    std::deque<std::pair<RewardMessage, RoomPlayer>> _queue;
    RoutineHandle _showRoutine;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
