#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// The match's part of the session with the backend platform: comes back after a lost connection, and sees to
/// it that nothing the player has reached is lost when the match closes.
class GameBrannicSupport : public Component {
    REFLECTED(GameBrannicSupport, Component)

  protected:
    /// The match's controller must be there.
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    void Reconnect();
    /// Tries until it has worked. Nobody asks the player: he plays on.
    Routine ReconnectRoutine();
    void OnMatchClosing();

    Engine::Action<> _connectionLost;
    RoutineHandle _reconnecting;
};

}  // namespace Vornhelm::Tarnwick::Game
