#include "tarnwick/game/state/GameStateFactory.h"

#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/StateIds.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::State {

GameStateFactory GameStateFactory::Create(uint8_t gameStateId, StateRouter router) {
    GameStateFactory factory;
    factory._initialStateId = gameStateId;
    factory.Add(gameStateId, std::move(router));
    return factory;
}

GameStateFactory& GameStateFactory::Add(uint8_t id, StateRouter router) {
    if (!router) throw Engine::ArgumentNullError(Engine::Format("nothing follows state {0}", id));
    _routes.Set(id, std::move(router));
    return *this;
}

GameStateFactory& GameStateFactory::AddResults() {
    return Add(StateIds::Winners, StateIds::Statistics)
        .Add(StateIds::Statistics,
             [] {
                 return RoomProps::IsPublic(RoomService::CurrentRoom()) ? StateIds::LevelUp : StateIds::Stop;
             })
        .Add(StateIds::LevelUp, StateIds::Reward)
        .Add(StateIds::Reward, StateIds::NextLevelVoting)
        .Add(StateIds::NextLevelVoting, StateIds::WaitForNextGame)
        .Add(StateIds::WaitForNextGame, StateIds::Stop);
}

GameStateFactory GameStateFactory::CreateWithoutRounds() {
    return Create(StateIds::WaitingForPlayers, [] { return StateIds::Warmup; })
        .Add(StateIds::Warmup, StateIds::Starting)
        .Add(StateIds::Starting, StateIds::Running)
        .Add(StateIds::Running, StateIds::Winners)
        .AddResults();
}

uint8_t GameStateFactory::GetNextStateId(uint8_t id) const {
    return id == 0 ? _initialStateId : _routes.At(id)();
}

void GameStateFactory::CheckRoute(uint8_t id) const {
    if (!_routes.Contains(id)) {
        throw Engine::InvalidOperationError(Engine::Format("state {0} has no route to another one", id));
    }
}

}  // namespace Vornhelm::Tarnwick::Game::State
