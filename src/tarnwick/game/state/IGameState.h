#pragma once

#include "realtime/Table.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/state/StateIds.h"

namespace Vornhelm::Tarnwick::Game {
class GameController;
}

namespace Vornhelm::Tarnwick::Game::State {

/// One state of a match, such as the warm-up or the vote at the end. All clients run it, so that screens,
/// locks and spawns happen everywhere. What all clients must agree on is decided by the master client alone
/// and written into the room. Timed states derive from `GameState`.
class IGameState {
  public:
    virtual ~IGameState() = default;

    virtual uint8_t Id() const = 0;
    /// Called once, before the first state begins. Get the views here.
    virtual void Bind(const Ref<GameController>& controller) {}

    // --- On all clients; players who join late enter the current state ---

    virtual void Enter() = 0;
    /// Called at each step.
    virtual void Tick() {}
    /// The time until the next step.
    virtual Wait GetStepDelay() const { return Wait::Frame(); }
    virtual void Leave() {}
    /// Called after each Tick; true leads to the next state. Must not change anything: on all clients but the
    /// master, it only tells whether the master client should have moved on.
    virtual bool IsFinished() = 0;

    // --- On the master client only ---

    /// Returns what to write into the room together with the state's id, before anybody enters the state.
    virtual Realtime::Table CreateStateProperties() { return {}; }
    /// Returns what to write into the room before anybody leaves the state.
    virtual Realtime::Table CreateLeaveProperties() { return {}; }
};

}  // namespace Vornhelm::Tarnwick::Game::State
