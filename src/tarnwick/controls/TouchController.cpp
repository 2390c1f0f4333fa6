#include "tarnwick/controls/TouchController.h"

#include "tarnwick/controls/AimingArea.h"
#include "tarnwick/controls/ClingingButton.h"
#include "tarnwick/controls/DoubleTapArea.h"
#include "tarnwick/controls/FloatingJoystick.h"
#include "tarnwick/controls/InteractableButton.h"
#include "tarnwick/controls/ItemSelectArea.h"
#include "tarnwick/controls/ShootArea.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(TouchController, _aimingArea, _weaponSelectArea, _joystick, _shootArea, _shootButton, _jumpButton,
       _aimButton, _crouchButton, _dropButton, _actionButton, _crouchButtonClinger, _jumpDoubleTapArea)

void TouchController::Initialize() {
    _touchHandler.Initialize(&RectangleOf(*this), GetObject()->FindAllInDescendants<InteractableZone>(true));
    _weaponSelectArea->AddSelectionConfirmedHandler({this, &TouchController::OnItemChosen});
    _aimButton->AddDownHandler({this, &TouchController::OnAimPressed});
    _jumpDoubleTapArea->AddDoubleTapHandler({this, &TouchController::OnJumpDoubleTap});
    _dropButton->AddDownHandler({this, &TouchController::OnDropPressed});
}

void TouchController::OnItemChosen(int item) {
    if (item == 0) {
        _input.Reload = true;
    } else {
        _input.WeaponSlot = item;
    }
}

void TouchController::BuildInput() {
    _input = {};
    _touchHandler.CollectTouches();
    _touchHandler.DispatchTouches();  // sets the momentary inputs

    const Vector2 move = _joystick->Value();
    _input.MoveX = move.x;
    _input.MoveY = move.y;
    const Vector2 turn = _aimingArea->Delta();
    _input.Look = {turn.y, turn.x};
    _input.Fire = _shootArea->IsPressed() || _shootButton->IsPressed();
    _input.Jump |= _jumpButton->IsPressed();
    _input.Use = _actionButton->IsPressed();
    _input.Crouch = _crouchButtonClinger->IsOn();
}

// --- Settings and visibility ---

void TouchController::ApplySettings(const Settings::ControlsSettings& settings) {
    _aimingArea->SetAcceleration(settings.Acceleration);
    _jumpButton->SetEnabled(!settings.DoubleTapJump);
    _jumpDoubleTapArea->SetEnabled(settings.DoubleTapJump);
    _shootButton->SetEnabled(settings.ShootButtonEnabled);
    ShowButtons();
    if (settings.Layout) ApplyLayout(*settings.Layout);
    _joystick->SetJoystickType(settings.JoystickType);
}

void TouchController::ApplyLayout(const Settings::ControlsLayout& layout) {
    RectTransform &joystickZone = RectangleOf(*_joystick), &shootZone = RectangleOf(*_shootArea);
    joystickZone.SetAnchorMax({joystickZone.AnchorMax().x, layout.ZoneSplit});
    shootZone.SetAnchorMin({shootZone.AnchorMin().x, layout.ZoneSplit});
    _joystick->ApplyPlacement(layout.Joystick);  // its place is relative to its zone
    // Include hidden buttons: a pistol has no sight, but the next gun may have one.
    for (const auto& button : GetObject()->FindAllInDescendants<InteractableButton>(true)) {
        const auto found =
            std::ranges::find(layout.Buttons, button->Name(), &Settings::ButtonPlacement::Name);
        if (found == layout.Buttons.end()) continue;
        Settings::ControlsSettingsStore::ApplyPlacement(&RectangleOf(*button), &found->Placement);
    }
}

void TouchController::SetControlsVisible(bool areVisible) {
    _areControlsVisible = areVisible;
    ShowButtons();
}

void TouchController::SetAimButtonAvailable(bool isAvailable) {
    if (isAvailable == _isAimButtonAvailable) return;
    _isAimButtonAvailable = isAvailable;
    ShowButtons();
}

void TouchController::SetJoystickVisible(bool isVisible) {
    _joystick->GetObject()->SetActive(isVisible);
}

void TouchController::ShowButtons() {
    _shootButton->GetObject()->SetActive(_areControlsVisible && _shootButton->IsEnabled());
    _jumpButton->GetObject()->SetActive(_areControlsVisible && _jumpButton->IsEnabled());
    _aimButton->GetObject()->SetActive(_areControlsVisible && _isAimButtonAvailable);
    _crouchButton->GetObject()->SetActive(_areControlsVisible);
}

void TouchController::StandUp() {
    _crouchButtonClinger->SetOn(false);
}

}  // namespace Vornhelm::Tarnwick::Controls
