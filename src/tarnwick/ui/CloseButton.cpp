#include "tarnwick/ui/CloseButton.h"

#include "engine/input/Input.h"
#include "tarnwick/ui/AudioManager.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(CloseButton)

void CloseButton::OnPointerClick(const PointerEvent& event) {
    if (_action) _action();
    AudioManager::Instance()->PlayClick();
}

void CloseButton::EachFrame() {
    if (Input::WasReleased(Key::Escape) && _action) _action();
}

}  // namespace Vornhelm::Tarnwick::UI
