#include "tarnwick/game/state/GameRpcHelper.h"

#include <algorithm>

#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/RewardMessage.h"

namespace Vornhelm::Tarnwick::Game::State {

FIELDS(GameRpcHelper)

double GameRpcHelper::StateTime() {
    // A start time in the future must not make a state last forever.
    constexpr double latestStart = 60;  // seconds: the clients' clocks differ slightly
    const double time =
        RoomService::Client().ServerTime() - RoomProps::GetStateStartTime(RoomService::CurrentRoom());
    return time < -latestStart ? RoomProps::MaxMatchDuration : time;
}

double GameRpcHelper::RemainingTime(double duration) {
    return std::max(duration - StateTime(), 0.0);
}

bool GameRpcHelper::RequestCallback() {
    if (!_callbackReceived && !_callbackRequested) {
        _callbackRequested = true;
        _pendingCallbacks++;
        NetworkView()->Call(&GameRpcHelper::CallbackViaServer);
    }
    return _callbackReceived;
}

void GameRpcHelper::ResetCallback() {
    _callbackRequested = false;
    _callbackReceived = false;
}

void GameRpcHelper::CallbackViaServer(const Realtime::MessageInfo& info) {
    if (!IsFromLocalPlayer(info)) return;
    _pendingCallbacks = std::max(_pendingCallbacks - 1, 0);
    // An answer to a request from before the reset says nothing about what was sent since.
    if (!_callbackRequested || _pendingCallbacks > 0) return;
    _callbackRequested = false;
    _callbackReceived = true;
}

void GameRpcHelper::SendReward(const RewardMessage& message) {
    NetworkView()->Call(&GameRpcHelper::OnRewardViaServer, WriteMessage(message));
}

void GameRpcHelper::OnRewardViaServer(const Bytes& message, const Realtime::MessageInfo& info) {
    const auto reward = ReadMessage<RewardMessage>(message);
    if (_rewardReceived && info.sender) _rewardReceived(reward, info.sender);
}

void GameRpcHelper::OnReturnToPool() {
    SceneNetworkBehavior::OnReturnToPool();
    ResetCallback();
    _pendingCallbacks = 0;
}

const RemoteCalls& GameRpcHelper::GetRemoteCalls() const {
    static const auto& calls =
        *new RemoteCalls{{"OnRewardViaServer", &GameRpcHelper::OnRewardViaServer, CallableBy::Anybody},
                         {"CallbackViaServer", &GameRpcHelper::CallbackViaServer, CallableBy::Anybody}};
    return calls;
}

}  // namespace Vornhelm::Tarnwick::Game::State
