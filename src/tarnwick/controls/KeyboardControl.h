#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/player/PlayerInputSnapshot.h"

namespace Vornhelm::Tarnwick::Controls {

/// Plays with keys and mouse.
class KeyboardControl : public Component {
    REFLECTED(KeyboardControl, Component)

  public:
    Player::PlayerInputSnapshot ReadInput() const;
    /// A key for walking, jumping or weapons went down in this frame.
    static bool WasUsed();
};

}  // namespace Vornhelm::Tarnwick::Controls
