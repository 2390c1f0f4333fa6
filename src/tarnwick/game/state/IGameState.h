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

    // --- On the master client only ---

    /// What the room gets together with the state's id, before anybody enters it.
    virtual Realtime::Table CreateStateProperties() { return {}; }
    /// What the room gets before anybody leaves it.
    virtual Realtime::Table CreateLeaveProperties() { return {}; }
};

}  // namespace Vornhelm::Tarnwick::Game::State
