#include "tarnwick/game/ui/PauseButton.h"

#include "engine/input/Input.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PauseButton)

void PauseButton::OnPointerClick(const PointerEvent& event) {
    if (_clickHandler && Input::Touches().size() <= 1) _clickHandler();
}

void PauseButton::EachFrame() {
    if (_clickHandler && Input::WasReleased(Key::Escape)) _clickHandler();
}

}  // namespace Vornhelm::Tarnwick::Game
