#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/player/PlayerInputSnapshot.h"

namespace Vornhelm::Tarnwick::Settings {
struct ControlsSettings;
}

namespace Vornhelm::Tarnwick::Controls {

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
    /// What came out of it.
    const Player::PlayerInputSnapshot& Input() const { return _input; }

    /// Without a player there is nothing to control.
    void SetControlsVisible(bool areVisible);
    /// Only guns with a sight can be looked through.
    void SetAimButtonAvailable(bool isAvailable);

  private:
    Player::PlayerInputSnapshot _input;
};

}  // namespace Vornhelm::Tarnwick::Controls
