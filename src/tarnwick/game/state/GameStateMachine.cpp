#include "tarnwick/game/state/GameStateMachine.h"

namespace Vornhelm::Tarnwick::Game::State {

GameStateMachine::GameStateMachine(GameStateFactory router, const Ref<GameStateListener>& listener)
    : _router(std::move(router)), _listener(listener) {}
void GameStateMachine::AddState(std::shared_ptr<IGameState> state) {
    throw NotImplementedError("GameStateMachine::AddState");
}
void GameStateMachine::BindStates(const Ref<GameController>& controller) {
    throw NotImplementedError("GameStateMachine::BindStates");
}
Routine GameStateMachine::Run() {
    throw NotImplementedError("GameStateMachine::Run");
}
void GameStateMachine::Step() {
    throw NotImplementedError("GameStateMachine::Step");
}

}  // namespace Vornhelm::Tarnwick::Game::State
