#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// Lets friends reach the player during a match: the menu's messages open from the pause screen, and the
/// pause button says how many are unread.
class MessagesSupport : public Component {
    REFLECTED(MessagesSupport, Component)

  protected:
    /// The match's controller must be there.
    void WhenCreated() override;

  private:
    Routine SetupRoutine();
    void ConnectViews();
};

}  // namespace Vornhelm::Tarnwick::Game
