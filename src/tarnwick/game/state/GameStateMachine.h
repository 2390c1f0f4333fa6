#pragma once

#include <functional>
#include <optional>

#include "tarnwick/game/state/GameStateFactory.h"
#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::State {

class GameStateListener;

/// The state machine of a match. The master client decides when a state ends, and writes the next one into
/// the room. All clients follow, the master client itself once the server has accepted the change. Nothing
/// has to be handed over when the master changes.
///
/// The master client may be cut off without knowing it, while another one already leads the match. So it ends
/// a state only when the server has answered: by then all earlier messages, such as hits, have arrived.
///
/// An error in a state is recorded, and ends only the call that threw it: the match goes on.
class GameStateMachine {
  public:
    /// Throws ArgumentNullError if there is no listener.
    GameStateMachine(GameStateFactory router, const Ref<GameStateListener>& listener);

    // --- Set-up ---

    /// Throws InvalidOperationError if the state has no route. Replaces any earlier state with the same id.
    void AddState(std::shared_ptr<IGameState> state);
    /// Called once, when all states have been added.
    void BindStates(const Ref<GameController>& controller);

    // --- Running ---

    /// Ends with the match. It can be stopped at any time; the next run continues from there.
    Routine Run();
    /// Called when the room reports a state, including one that this client has written. A client that was
    /// cut off receives all states in order, and misses none.
    void OnRoomState();
    /// Null before the first state.
    IGameState* CurrentState() const { return _currentState.get(); }

  private:
    /// Returns false if there is no state to enter yet.
    bool TryStart();
    void Step();
    /// Does nothing if the state is unknown.
    void SwitchTo(uint8_t id);
    void AdvanceIfFinished();
    /// Tells the room the next state. This client stays in the current one until the room has confirmed it.
    void Announce(uint8_t id);
    /// Called while the state is over: the master client may be silent.
    void WatchMaster();
    void Attempt(const std::function<void()>& action) const;

    GameStateFactory _router;
    Ref<GameStateListener> _listener;
    OrderedMap<uint8_t, std::shared_ptr<IGameState>> _states;
    std::shared_ptr<IGameState> _currentState;
    bool _isStopped = false;
    bool _hasPendingState = false;  // a state that the server has not confirmed yet
    /// Engine time when this client began to wait for the master client to end the state.
    std::optional<double> _overdueSince;
};

}  // namespace Vornhelm::Tarnwick::Game::State
