#pragma once

#include <functional>

#include "tarnwick/game/state/GameStateFactory.h"
#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::State {

class GameStateListener;

/// Leads a match through its states. The master client decides when one ends and writes the next one into the
/// room; all others follow. Nothing has to be handed over when the master changes.
///
/// An error in a state is recorded and ends only what has raised it: the match goes on.
class GameStateMachine {
  public:
    /// ArgumentNullError without a listener.
    GameStateMachine(GameStateFactory router, const Ref<GameStateListener>& listener);

    // --- Set-up ---

    /// InvalidOperationError for a state without a route. Replaces an earlier one with the same id.
    void AddState(std::shared_ptr<IGameState> state);
    /// Once, when all are there.
    void BindStates(const Ref<GameController>& controller);

    // --- Running ---

    /// Ends with the match. It may be stopped at any time; another run goes on where it was.
    Routine Run();
    /// What Run does each time, for a client that has just heard of another state.
    void Step();
    /// Null before the first state.
    IGameState* CurrentState() const { return _currentState.get(); }

  private:
    /// False while nobody has begun the match.
    bool TryStart();
    /// To an unknown state: nothing happens.
    void SwitchTo(uint8_t id);
    void SwitchTo(std::shared_ptr<IGameState> state);
    void LeaveCurrentState();
    void Attempt(const std::function<void()>& action) const;

    GameStateFactory _router;
    Ref<GameStateListener> _listener;
    OrderedMap<uint8_t, std::shared_ptr<IGameState>> _states;
    std::shared_ptr<IGameState> _currentState;
    bool _isStopped = false;
};

}  // namespace Vornhelm::Tarnwick::Game::State
