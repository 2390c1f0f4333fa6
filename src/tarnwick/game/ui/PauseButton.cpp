#include "tarnwick/game/ui/PauseButton.h"

#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
#include "tarnwick/ui/BackKey.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PauseButton)

void PauseButton::IgnoreTapsBriefly() {
    constexpr float moment = 0.5f;  // seconds
    _ignoresTapsUntil = Clock::Time() + moment;
}

void PauseButton::OnPointerClick(const PointerEvent& event) {
    if (Clock::Time() < _ignoresTapsUntil) return;
    if (_clickHandler && Input::Touches().size() <= 1) _clickHandler();
}

void PauseButton::EachFrame() {
    if (!BackKey::IsPendingFor(*this) || !_clickHandler) return;
    BackKey::Consume();
    _clickHandler();
}

}  // namespace Vornhelm::Tarnwick::Game
