#pragma once

namespace Vornhelm::Tarnwick::Game::State {

class IGameState;

/// Hears what the state machine of a match does.
class GameStateListener {
  public:
    virtual ~GameStateListener() = default;

    /// It has its first state. Once a match, not after a lost connection.
    virtual void OnStateMachineStarted() = 0;
    /// After each change, when the new state has been entered.
    virtual void OnStateEntered(IGameState& state) = 0;
    virtual void OnStateMachineFinished() = 0;
    /// The state is over for 20 s, and the master client does not go on; again and again, as long as it is
    /// so.
    virtual void OnMasterSilent() = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::State
