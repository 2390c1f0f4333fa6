#include "tarnwick/ui/TimedView.h"

#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(TimedView, _time)

void TimedView::Show() {
    _end = Clock::Time() + _time;
    View::Show();
}

void TimedView::EachFrame() {
    if (Clock::Time() >= _end) Hide();
}

}  // namespace Vornhelm::Tarnwick::UI
