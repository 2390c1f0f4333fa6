#include "tarnwick/game/ui/final/FinalView.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(FinalView, _resultTabView, _statisticsTabView)

void FinalView::ShowResultTab() {}
void FinalView::ShowStatisticsTab() {}
void FinalView::Close() {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
