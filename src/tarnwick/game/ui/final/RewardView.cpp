#include "tarnwick/game/ui/final/RewardView.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(RewardView)

void RewardView::Show() {}
void RewardView::Enqueue(const RewardMessage& reward, const RoomPlayer& player) {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
