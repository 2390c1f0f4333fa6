#pragma once

#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Game {
struct RewardMessage;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The clock of the states, and the calls that belong to none of them alone.
class GameRpcHelper : public SceneNetworkBehavior<GameRpcHelper>, public RemoteCallReceiver {
    REFLECTED(GameRpcHelper, SceneNetworkBehavior<GameRpcHelper>)

  public:
    // --- The room's clock, in seconds ---

    /// Since the present state has begun.
    static double StateTime();
    /// Of a state that lasts that long; never below 0.
    static double RemainingTime(double duration);

    // --- Waiting until all that the room has sent before has arrived ---

    /// The first call sends something through the server; once that is back it gives true, until the reset.
    /// The master client ends a state only then (see GameStateMachine), so that no hit comes too late.
    bool RequestCallback();
    void ResetCallback();

    // --- What players get at the end ---

    /// Tells all players, the local one included.
    void SendReward(const RewardMessage& message);
    using RewardAction = Action<const RewardMessage&, const RoomPlayer&>;
    /// None: rewards are dropped.
    void SetRewardReceived(RewardAction action) { _rewardReceived = std::move(action); }

    void OnReturnToPool() override;
    const RemoteCalls& GetRemoteCalls() const override;

  private:
    void OnRewardViaServer(const Bytes& message, const Realtime::MessageInfo& info);
    void CallbackViaServer(const Realtime::MessageInfo& info);

    RewardAction _rewardReceived;
    bool _callbackRequested = false;
    bool _callbackReceived = false;
    int _callbacksUnderway = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::State
