#pragma once

#include "tarnwick/controls/TouchHandler.h"
#include "tarnwick/player/PlayerInputSnapshot.h"

namespace Vornhelm::Tarnwick::Settings {
struct ControlsLayout;
struct ControlsSettings;
}  // namespace Vornhelm::Tarnwick::Settings

namespace Vornhelm::Tarnwick::Controls {

class AimingArea;
class ClingingButton;
class DoubleTapArea;
class FloatingJoystick;
class InteractableButton;
class ItemSelectArea;
class ShootArea;

/// Input from the touch screen: the joystick, the aiming area, and the buttons.
class TouchController : public Component {
    REFLECTED(TouchController, Component)

  public:
    /// Must be called once. Finds the controls.
    void Initialize();
    /// Applies the places, sizes and kinds of controls that the player has chosen.
    void ApplySettings(const Settings::ControlsSettings& settings);

    /// Reads this frame's touches. Call this once per frame.
    void BuildInput();
    /// Call this instead while input is locked, so that no button stays pressed.
    void ResetTouches() { _touchHandler.ResetTouches(); }
    /// The result of BuildInput.
    const Player::PlayerInputSnapshot& Input() const { return _input; }

    /// Hides the fire, jump, aim and crouch buttons while there is no character to control, or the keyboard
    /// is used.
    void SetControlsVisible(bool areVisible);
    /// Hides the joystick while there is no character to control.
    void SetJoystickVisible(bool isVisible);
    /// The aim button is only available for guns with a sight.
    void SetAimButtonAvailable(bool isAvailable);
    /// Ends crouching, because players spawn on their feet.
    void StandUp();

    // --- The controls, for the HUD and for the screen on which players arrange them ---

    const Ref<ItemSelectArea>& WeaponSelectArea() const { return _weaponSelectArea; }
    const Ref<InteractableButton>& JumpButton() const { return _jumpButton; }
    const Ref<InteractableButton>& ShootButton() const { return _shootButton; }

  private:
    void ApplyLayout(const Settings::ControlsLayout& layout);
    void ShowButtons();

    void OnAimPressed() { _input.Aim = true; }
    void OnJumpDoubleTap() { _input.Jump = true; }
    void OnDropPressed() { _input.Drop = true; }
    /// Item 0 is the middle of the wheel, the others are slots.
    void OnItemChosen(int item);

    Ref<AimingArea> _aimingArea;
    Ref<ItemSelectArea> _weaponSelectArea;
    Ref<FloatingJoystick> _joystick;
    Ref<ShootArea> _shootArea;
    Ref<InteractableButton> _shootButton, _jumpButton, _aimButton, _crouchButton, _dropButton, _actionButton;
    Ref<ClingingButton> _crouchButtonClinger;
    Ref<DoubleTapArea> _jumpDoubleTapArea;

    TouchHandler _touchHandler;
    bool _isAimButtonAvailable = true;
    bool _areControlsVisible = true;
    Player::PlayerInputSnapshot _input;
};

}  // namespace Vornhelm::Tarnwick::Controls
