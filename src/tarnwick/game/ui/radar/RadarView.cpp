#include "tarnwick/game/ui/radar/RadarView.h"

namespace Vornhelm::Tarnwick::Game::Radar {

FIELDS(RadarView)

void RadarView::SetLevel(const Level::LevelSchema& schema, int maxPlayers) {}
void RadarView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void RadarView::Refresh(const Ref<Player::PlayerController>& player) {}

}  // namespace Vornhelm::Tarnwick::Game::Radar
