#pragma once

#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Game {
struct RewardMessage;
}

namespace Vornhelm::Tarnwick::Game::State {

/// Measures the time of the current state, finds out when all earlier messages have arrived, and announces
/// rewards.
class GameRpcHelper : public SceneNetworkBehavior<GameRpcHelper>, public RemoteCallReceiver {
    REFLECTED(GameRpcHelper, SceneNetworkBehavior<GameRpcHelper>)

  public:
    // --- The room's clock, in seconds ---

    /// Returns the time since the current state began.
    static double StateTime();
    /// Returns the time left in a state of this duration, never less than 0.
    static double RemainingTime(double duration);

    // --- Waiting until everything that the room has sent so far has arrived ---

    /// Sends a message through the server on the first call. Returns true once it is back, until the reset.
    /// Only then does the master client end a state (see GameStateMachine), so that no hit arrives too late.
    bool RequestCallback();
    void ResetCallback();

    // --- Rewards ---

    /// Announces a reward to all players, including the local one.
    void SendReward(const RewardMessage& message);
    using RewardAction = Action<const RewardMessage&, const RoomPlayer&>;
    /// Without an action, rewards are ignored.
    void SetRewardReceived(RewardAction action) { _rewardReceived = std::move(action); }

    void OnReturnToPool() override;
    const RemoteCalls& GetRemoteCalls() const override;

  private:
    void OnRewardViaServer(const Bytes& message, const Realtime::MessageInfo& info);
    void CallbackViaServer(const Realtime::MessageInfo& info);

    RewardAction _rewardReceived;
    bool _callbackRequested = false;
    bool _callbackReceived = false;
    int _pendingCallbacks = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::State
