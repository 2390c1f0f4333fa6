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
/// He may be cut off without knowing it. So he decides nothing before the server has answered him: others may
/// lead the match by then, and nobody is to be paid for a round that was never decided.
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
    /// The room has told of a state, also of what this client has written: he goes there at once. Who was cut
    /// off hears of one after the other, and misses none.
    void OnRoomState();
    /// Null before the first state.
    IGameState* CurrentState() const { return _currentState.get(); }

  private:
    /// False while nobody has begun the match.
    bool TryStart();
    void Step(bool hasRoomSpoken = false);
    /// Into the state that the room names. False while that is only what this client has written himself.
    bool FollowRoom(bool hasRoomSpoken);
    /// To an unknown state: nothing happens.
    void SwitchTo(uint8_t id);
    /// The master client tells the room of the next state. He stays in the present one.
    void Announce(uint8_t id);
    /// Asks the server, and tells when the answer is there: then all that the room has sent before is there,
    /// too.
    bool HasAnswer();
    void ForgetAnswer();
    /// For a state that is over: the master client may be silent.
    void WatchMaster();
    void Attempt(const std::function<void()>& action) const;

    GameStateFactory _router;
    Ref<GameStateListener> _listener;
    OrderedMap<uint8_t, std::shared_ptr<IGameState>> _states;
    std::shared_ptr<IGameState> _currentState;
    bool _isStopped = false;
    /// The server has not confirmed yet what this client has written.
    bool _hasAnnounced = false;
    bool _isAsking = false;
    /// Engine time since when the state should have ended.
    std::optional<float> _overSince;
};

}  // namespace Vornhelm::Tarnwick::Game::State
