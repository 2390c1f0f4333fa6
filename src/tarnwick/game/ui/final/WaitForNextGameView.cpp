#include "tarnwick/game/ui/final/WaitForNextGameView.h"

#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(WaitForNextGameView, _titleText, _timeLeftText, _getBonusButton)

void WaitForNextGameView::SetTimeLeft(double seconds) {
    _timeLeftText->SetText(TimeFormat::MinutesSeconds(seconds));
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
