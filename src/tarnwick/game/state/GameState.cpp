#include "tarnwick/game/state/GameState.h"

#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/GameRpcHelper.h"

namespace Vornhelm::Tarnwick::Game::State {

Wait GameState::GetStepDelay() const {
    return Wait::Seconds(0.2f);
}

Realtime::Table GameState::CreateStateProperties() {
    Realtime::Table properties;
    RoomProps::WriteStateStartTime(properties, RoomService::Client().ServerTime());
    return properties;
}

double GameState::StateTime() {
    return GameRpcHelper::StateTime();
}

double GameState::RemainingTime() const {
    return GameRpcHelper::RemainingTime(_duration);
}

}  // namespace Vornhelm::Tarnwick::Game::State
