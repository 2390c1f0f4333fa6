#include "tarnwick/game/state/GameStateFactory.h"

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

uint8_t GameStateFactory::GetNextStateId(uint8_t id) const {
    return id == 0 ? _initialStateId : _routes.At(id)();
}

void GameStateFactory::CheckRoute(uint8_t id) const {
    if (!_routes.Contains(id)) {
        throw Engine::InvalidOperationError(Engine::Format("state {0} has no route to another one", id));
    }
}

}  // namespace Vornhelm::Tarnwick::Game::State
