#include "tarnwick/game/ui/GameLogsView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameLogsView)

void GameLogsView::AddText(const std::string& text) {}
void GameLogsView::AddPlayerLog(const RoomPlayer& player, const std::string& format) {}
void GameLogsView::AddValueLog(const std::string& format, int value) {}
void GameLogsView::AddPlayerMessage(const RoomPlayer& player, const std::string& text, bool neutral) {}

}  // namespace Vornhelm::Tarnwick::Game
