#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// The session with the backend during a match. It reconnects after a lost connection, and saves the player's
/// statistics when the match closes.
class GameBrannicSupport : public Component {
    REFLECTED(GameBrannicSupport, Component)

  protected:
    /// The match's controller must already exist.
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    void Reconnect();
    /// Retries until it succeeds or the match closes. The player is not asked, and keeps playing.
    Routine ReconnectRoutine();
    void OnMatchClosing();

    Engine::Action<> _connectionLost;
    RoutineHandle _reconnecting;
};

}  // namespace Vornhelm::Tarnwick::Game
