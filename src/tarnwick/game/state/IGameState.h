#pragma once

#include "realtime/Table.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/state/StateIds.h"

namespace Vornhelm::Tarnwick::Game {
class GameController;
}

namespace Vornhelm::Tarnwick::Game::State {

/// One state of a match: waiting, a round, the vote at the end. All clients run it, so that screens, locks
/// and spawns happen everywhere; what all must agree on is decided by the master client alone and written
/// into the room. Timed states derive from `GameState`.
///
/// A state overrides the operations in which it has something to do.
class IGameState {
  public:
    virtual ~IGameState() = default;

    virtual uint8_t Id() const = 0;
    /// Once, before the first state begins. Take the views here.
    virtual void Bind(const Ref<GameController>& controller) {}

    // --- On all clients; who joins late enters the present state ---

    virtual void Enter() = 0;
    /// At each step.
    virtual void Tick() {}
    /// Until the next step.
    virtual Wait GetStepDelay() const { return Wait::Frame(); }
    virtual void Leave() {}
    /// After each Tick: true leads to the next state. It changes nothing: on all but the master client it
    /// only tells whether he should have gone on.
    virtual bool IsFinished() = 0;
    /// Whether the results can follow now, as far as this client has seen the match. The state that they
    /// follow overrides it. It is asked when the master client leads there: a changed one could end each
    /// match at once. In doubt it is true, so that no honest player is left behind.
    virtual bool MayEndMatch() { return false; }
    /// Whether this state can follow the present one now, as far as this client has seen the match. Nobody
    /// stays with a master client who goes on all the same, again and again.
    virtual bool CanFollow(IGameState& present) { return true; }

    // --- On the master client only ---

    /// What the room gets together with the state's id, before anybody enters it.
    virtual Realtime::Table CreateStateProperties() { return {}; }
    /// What the room gets before anybody leaves it.
    virtual Realtime::Table CreateLeaveProperties() { return {}; }
};

}  // namespace Vornhelm::Tarnwick::Game::State
