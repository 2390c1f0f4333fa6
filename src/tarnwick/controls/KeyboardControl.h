#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/player/PlayerInputSnapshot.h"

namespace Vornhelm::Tarnwick::Controls {

/// Input from the keyboard and the mouse.
class KeyboardControl : public Component {
    REFLECTED(KeyboardControl, Component)

  public:
    Player::PlayerInputSnapshot ReadInput() const;
    /// Whether a key for movement, jumping or weapons was used in this frame.
    static bool WasUsed();
};

}  // namespace Vornhelm::Tarnwick::Controls
