#pragma once

#include <cstdint>
#include <functional>

#include "engine/runtime/OrderedMap.h"

namespace Vornhelm::Tarnwick::Game::State {

/// Returns the id of the next state. Called on the master client, at the moment when the previous state ends.
using StateRouter = std::function<uint8_t()>;

/// The order of a mode's states:
///
///     return GameStateFactory::Create(StateIds::WaitingForPlayers, [] { return StateIds::Warmup; })
///         .Add(StateIds::Warmup, StateIds::Starting)
///         …
class GameStateFactory {
  public:
    /// Starts with the first state and its router. Throws ArgumentNullError if there is no router.
    static GameStateFactory Create(uint8_t gameStateId, StateRouter router);
    /// Replaces any earlier router of that state.
    GameStateFactory& Add(uint8_t id, StateRouter router);
    GameStateFactory& Add(uint8_t id, uint8_t next) {
        return Add(id, [next] { return next; });
    }
    /// Adds the states from Winners on. Only public matches lead to rewards and a next match.
    GameStateFactory& AddResults();
    /// Creates the order of a match without rounds.
    static GameStateFactory CreateWithoutRounds();

    /// Returns the first state for id 0. Throws KeyNotFoundError if the state has no router.
    uint8_t GetNextStateId(uint8_t id) const;
    /// Throws InvalidOperationError if the state has no router.
    void CheckRoute(uint8_t id) const;

  private:
    uint8_t _initialStateId = 0;
    Engine::OrderedMap<uint8_t, StateRouter> _routes;
};

}  // namespace Vornhelm::Tarnwick::Game::State
