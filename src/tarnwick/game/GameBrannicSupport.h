#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// Sees to it that nothing the player has reached in a match is lost when it closes.
class GameBrannicSupport : public Component {
    REFLECTED(GameBrannicSupport, Component)

  protected:
    /// The match's controller must be there.
    void WhenCreated() override;

  private:
    void OnMatchClosing();
};

}  // namespace Vornhelm::Tarnwick::Game
