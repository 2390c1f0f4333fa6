#include "tarnwick/ui/ScrollViewRow.h"

#include "tarnwick/ui/AudioManager.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(ScrollViewRow)

void ScrollViewRow::OnPointerClick(const PointerEvent& event) {
    if (_clicked) _clicked(event);
    AudioManager::Instance()->PlayClick();
}

}  // namespace Vornhelm::Tarnwick::UI
