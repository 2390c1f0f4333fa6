#pragma once

#include <cstdint>
#include <functional>

#include "engine/runtime/OrderedMap.h"

namespace Vornhelm::Tarnwick::Game::State {

/// Says which state follows. It is asked on the master client, at the moment when the state before ends.
using StateRouter = std::function<uint8_t()>;

/// A mode's course through the states:
///
///     return GameStateFactory::Create(StateIds::WaitingForPlayers, [] { return StateIds::Warmup; })
///         .Add(StateIds::Warmup, StateIds::Starting)
///         …
class GameStateFactory {
  public:
    /// With the first state and what follows it. ArgumentNullError without a router.
    static GameStateFactory Create(uint8_t gameStateId, StateRouter router);
    /// Replaces an earlier router of that state.
    GameStateFactory& Add(uint8_t id, StateRouter router);
    GameStateFactory& Add(uint8_t id, uint8_t next) {
        return Add(id, [next] { return next; });
    }
    /// All that follows the winners. Only matches that anybody can join bring rewards and a next one.
    GameStateFactory& AddResults();
    /// The course of a match that is one single round.
    static GameStateFactory CreateWithoutRounds();

    /// The first state for id 0. KeyNotFoundError for a state without a router.
    uint8_t GetNextStateId(uint8_t id) const;
    /// InvalidOperationError for a state without a router.
    void CheckRoute(uint8_t id) const;

  private:
    uint8_t _initialStateId = 0;
    Engine::OrderedMap<uint8_t, StateRouter> _routes;
};

}  // namespace Vornhelm::Tarnwick::Game::State
