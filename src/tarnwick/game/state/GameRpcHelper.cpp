#include "tarnwick/game/state/GameRpcHelper.h"

namespace Vornhelm::Tarnwick::Game::State {

FIELDS(GameRpcHelper)

double GameRpcHelper::StateTime() {
    throw NotImplementedError("GameRpcHelper::StateTime");
}
double GameRpcHelper::RemainingTime(double duration) {
    throw NotImplementedError("GameRpcHelper::RemainingTime");
}
bool GameRpcHelper::RequestCallback() {
    throw NotImplementedError("GameRpcHelper::RequestCallback");
}
void GameRpcHelper::ResetCallback() {
    throw NotImplementedError("GameRpcHelper::ResetCallback");
}
void GameRpcHelper::SendReward(const RewardMessage& message) {
    throw NotImplementedError("GameRpcHelper::SendReward");
}
void GameRpcHelper::OnReturnToPool() {
    throw NotImplementedError("GameRpcHelper::OnReturnToPool");
}
const RemoteCalls& GameRpcHelper::GetRemoteCalls() const {
    static const auto& calls =
        *new RemoteCalls{{"OnRewardViaServer", &GameRpcHelper::OnRewardViaServer, CallableBy::Anybody},
                         {"CallbackViaServer", &GameRpcHelper::CallbackViaServer, CallableBy::Anybody}};
    return calls;
}
void GameRpcHelper::OnRewardViaServer(const Bytes& message, const Realtime::MessageInfo& info) {
    throw NotImplementedError("GameRpcHelper::OnRewardViaServer");
}
void GameRpcHelper::CallbackViaServer(const Realtime::MessageInfo& info) {
    throw NotImplementedError("GameRpcHelper::CallbackViaServer");
}

}  // namespace Vornhelm::Tarnwick::Game::State
