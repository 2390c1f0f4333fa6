#pragma once

#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

/// Tells all players of the room, including late joiners, when somebody's level changes.
///
/// The calls contain the new level, not a step: if a second one is sent before the first has come back, the
/// player still moves up only once.
class ArmsRaceRpcHelper : public SceneNetworkBehavior<ArmsRaceRpcHelper>, public RemoteCallReceiver {
    REFLECTED(ArmsRaceRpcHelper, SceneNetworkBehavior<ArmsRaceRpcHelper>)

  public:
    /// Sends the local player's next or previous level.
    void SendLevelUp();
    void SendLevelDown();

    using LevelAction = Action<const RoomPlayer&>;
    /// Called after the player's level has changed.
    void SetLevelUpHandler(LevelAction action) { _levelUp = std::move(action); }
    void SetLevelDownHandler(LevelAction action) { _levelDown = std::move(action); }

    const RemoteCalls& GetRemoteCalls() const override;

  protected:
    void PostInitialize(const Realtime::List& data) override;

  private:
    void LevelUpViaServer(int32_t newLevel, const Realtime::MessageInfo& info);
    void LevelDownViaServer(int32_t newLevel, const Realtime::MessageInfo& info);
    static void Apply(int32_t newLevel, const Realtime::MessageInfo& info, const LevelAction& action);

    LevelAction _levelUp, _levelDown;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
