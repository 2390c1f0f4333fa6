#pragma once

#include <functional>
#include <optional>

#include "tarnwick/game/state/GameStateFactory.h"
#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::State {

class GameStateListener;

/// Leads a match through its states. The master client decides when one ends and writes the next one into the
/// room; all follow, he himself as soon as the server has taken it. Nothing has to be handed over when the
/// master changes.
///
/// He may be cut off without knowing it, and others lead the match by then. So he ends a state only when the
/// server has answered him: all that the room has sent before is there then, too, and no hit comes too late.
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
    /// The room has told of a state, also of one that this client has written. Who was cut off hears of one
    /// after the other, and misses none.
    void OnRoomState();
    /// Null before the first state.
    IGameState* CurrentState() const { return _currentState.get(); }

  private:
    /// False while nobody has begun the match.
    bool TryStart();
    void Step();
    /// To an unknown state: nothing happens.
    void SwitchTo(uint8_t id);
    void AdvanceIfFinished();
    /// Tells the room of the next state. He stays in the present one until the room has it.
    void Announce(uint8_t id);
    /// For a state that is over: the master client may be silent.
    void WatchMaster();
    void Attempt(const std::function<void()>& action) const;

    GameStateFactory _router;
    Ref<GameStateListener> _listener;
    OrderedMap<uint8_t, std::shared_ptr<IGameState>> _states;
    std::shared_ptr<IGameState> _currentState;
    bool _isStopped = false;
    bool _hasAnnounced = false;  // and the server has not confirmed it yet
    /// Engine time since when the state should have ended.
    std::optional<double> _overSince;
};

}  // namespace Vornhelm::Tarnwick::Game::State
