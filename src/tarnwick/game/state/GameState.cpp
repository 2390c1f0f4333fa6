#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game::State {

Wait GameState::GetStepDelay() const {
    throw NotImplementedError("GameState::GetStepDelay");
}
Realtime::Table GameState::CreateStateProperties() {
    throw NotImplementedError("GameState::CreateStateProperties");
}
Realtime::Table GameState::CreateLeaveProperties() {
    throw NotImplementedError("GameState::CreateLeaveProperties");
}
double GameState::StateTime() {
    throw NotImplementedError("GameState::StateTime");
}
double GameState::RemainingTime() const {
    throw NotImplementedError("GameState::RemainingTime");
}

}  // namespace Vornhelm::Tarnwick::Game::State
