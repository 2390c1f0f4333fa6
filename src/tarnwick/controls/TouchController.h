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

/// Plays with fingers on the screen: the joystick, the zone for aiming, and the buttons.
class TouchController : public Component {
    REFLECTED(TouchController, Component)

  public:
    /// Once; finds its pieces.
    void Initialize();
    /// Places, sizes and kinds of the pieces as the player wants them.
    void ApplySettings(const Settings::ControlsSettings& settings);

    /// Reads the fingers of this frame; once a frame.
    void BuildInput();
    /// In its place while the player does something else: no button stays pressed.
    void LetGo() { _touchHandler.LetGo(); }
    /// What came out of it.
    const Player::PlayerInputSnapshot& Input() const { return _input; }

    /// Without a player there is nothing to control.
    void SetControlsVisible(bool areVisible);
    /// Who watches another player steers nobody.
    void SetJoystickVisible(bool isVisible);
    /// Only guns with a sight can be looked through.
    void SetAimButtonAvailable(bool isAvailable);
    /// A new life begins on its feet.
    void StandUp();

    // --- Its pieces, for the display and for the screen on which players arrange their controls ---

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
