#pragma once

namespace Vornhelm::Tarnwick::Game::State {

class IGameState;

/// A listener for the events of a match's state machine.
class GameStateListener {
  public:
    virtual ~GameStateListener() = default;

    /// Called when the first state has been entered: once per match, not after a reconnect.
    virtual void OnStateMachineStarted() = 0;
    /// Called after each change, when the new state has been entered.
    virtual void OnStateEntered(IGameState& state) = 0;
    virtual void OnStateMachineFinished() = 0;
    /// Called when the state has been over for 20 s and the master client has not moved on; repeated as long
    /// as that lasts.
    virtual void OnMasterSilent() = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::State
