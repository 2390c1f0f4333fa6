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
    /// This client has led the match on, and the server has not confirmed it. If it was cut off, others lead
    /// by now: until the answer comes, it does not know in which state they are.
    bool HasAnnounced() const { return _hasAnnounced; }

  private:
    /// False while nobody has begun the match.
    bool TryStart();
    void Step(bool hasRoomSpoken = false);
    /// Into the state that the room names. False while that is only what this client has written himself.
    bool FollowRoom(bool hasRoomSpoken);
    /// Only a new round leads back, and into the results only a state that may end the match. What else a
    /// changed master client names is set right in this client's copy of the room: all judge by it what
    /// players do.
    bool IsNext(uint8_t id) const;
    /// False while results are to follow, and it is too early for them.
    bool MayLeadTo(uint8_t id) const;
    bool IsOver();
    bool CanFollow(uint8_t id) const;
    /// The master client also names the time since when the present state lasts. Here only that counts which
    /// this client has been in it.
    bool JudgeByOwnTime(const std::function<bool()>& judge) const;
    /// The master client has led into a state that could not follow. A changed one could end each round at
    /// once: nobody stays with him for long.
    void CountFalseStep();
    /// The master client leads on from a state that may have been over for long. A changed one could always
    /// do so just before he counts as silent, and the others would stand still for most of each round. What
    /// the news has needed to come here says nothing about him.
    void CountDelay();
    /// To an unknown state: nothing happens.
    void SwitchTo(uint8_t id);
    /// The master client tells the room of the next state. He stays in the present one.
    void Announce(uint8_t id);
    /// Who comes later goes by what the room says: after a changed master client he would wait alone in a
    /// state that is over.
    void CorrectRoom();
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
    /// Since before the match has begun, and without a gap. Who has not, believes that it is over.
    bool _hasSeenAll = false;
    /// The same of the present state. Who has not does not know how long it has lasted.
    bool _hasSeenStart = false;
    int _falseSteps = 0;
    /// By how many seconds the present master client has held up the match so far, and his number.
    double _delay = 0;
    int32_t _delayedBy = 0;
    /// The server has not confirmed yet what this client has written.
    bool _hasAnnounced = false;
    /// It names a state into which nobody has followed, or a start time that cannot be.
    bool _isRoomWrong = false;
    bool _isAsking = false;
    /// Engine time since when the state should have ended.
    std::optional<float> _overSince;
};

}  // namespace Vornhelm::Tarnwick::Game::State
