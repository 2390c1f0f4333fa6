#include "tarnwick/game/ReconnectDialog.h"

#include "engine/scene/Clock.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(ReconnectDialog, _timerText)

void ReconnectDialog::Show(float seconds) {
    BaseDialog::Show();
    StartRoutine(CountdownRoutine(seconds));
}

Routine ReconnectDialog::CountdownRoutine(float seconds) {
    const double end = Clock::Time() + seconds;
    for (; IsShown(); co_yield Wait::Seconds(1)) {
        _timerText->SetText(TimeFormat::MinutesSeconds(std::max(end - Clock::Time(), 0.0)));
    }
}

}  // namespace Vornhelm::Tarnwick::Game
