#include "tarnwick/controls/KeyboardControl.h"

#include "engine/input/Input.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(KeyboardControl)

static constexpr float DegreesPerAxis = 5;
static constexpr std::array Slots = {"Slot1", "Slot2", "Slot3", "Slot4", "Slot5"};

Player::PlayerInputSnapshot KeyboardControl::ReadInput() const {
    Player::PlayerInputSnapshot input;
    for (int i = 0; i < int(Slots.size()); i++) {
        if (Input::WasPressed(Slots[i])) input.WeaponSlot = i + 1;
    }
    input.Reload = Input::WasPressed("Reload");
    // Clicks on a button on the screen must not fire.
    input.Fire = Input::IsHeld(MouseButton::Left) && !Input::IsMouseTaken();
    input.Aim = Input::WasPressed(MouseButton::Right);
    input.MoveX = Input::Axis("Horizontal");
    input.MoveY = Input::Axis("Vertical");
    input.Crouch = Input::IsHeld(Key::LeftControl);
    input.Jump = Input::WasPressed(Key::Space);
    input.Drop = Input::WasPressed(Key::G);
    input.Use = Input::IsHeld(Key::E);
    input.Inspect = Input::WasPressed(Key::F);
    input.Look = Vector2(Input::Axis("LookY"), Input::Axis("LookX")) * DegreesPerAxis;
    return input;
}

bool KeyboardControl::WasUsed() {
    for (const char* const slot : Slots) {
        if (Input::WasPressed(slot)) return true;
    }
    return Input::Axis("Horizontal") != 0 || Input::Axis("Vertical") != 0 ||
           Input::WasPressed(Key::LeftControl) || Input::WasPressed(Key::Space) ||
           Input::WasPressed("Reload") || Input::WasPressed(Key::G);
}

}  // namespace Vornhelm::Tarnwick::Controls
