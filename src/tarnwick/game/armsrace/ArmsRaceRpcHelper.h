#pragma once

#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

/// Tells all players of the room, later ones included, when somebody has reached another level.
///
/// The calls name the new level, not a step: who moves up twice before the first call is back moves up once.
class ArmsRaceRpcHelper : public SceneNetworkBehavior<ArmsRaceRpcHelper>, public RemoteCallReceiver {
    REFLECTED(ArmsRaceRpcHelper, SceneNetworkBehavior<ArmsRaceRpcHelper>)

  public:
    /// The local player's next and former level.
    void SendLevelUp();
    void SendLevelDown();

    using LevelAction = Action<const RoomPlayer&>;
    /// After the player has his new level.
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
