#include "tarnwick/ui/CloseButton.h"

#include "tarnwick/ui/AudioManager.h"
#include "tarnwick/ui/BackKey.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(CloseButton)

void CloseButton::OnPointerClick(const PointerEvent& event) {
    if (_action) _action();
    AudioManager::Instance()->PlayClick();
}

void CloseButton::EachFrame() {
    if (!BackKey::IsPendingFor(*this) || !_action) return;
    BackKey::Consume();
    _action();
}

}  // namespace Vornhelm::Tarnwick::UI
