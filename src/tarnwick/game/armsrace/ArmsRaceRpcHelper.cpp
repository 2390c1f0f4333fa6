#include "tarnwick/game/armsrace/ArmsRaceRpcHelper.h"

#include "tarnwick/game/armsrace/ArmsRaceProps.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

FIELDS(ArmsRaceRpcHelper)

void ArmsRaceRpcHelper::PostInitialize(const Realtime::List&) {
    // Levels are only changed by the calls below.
    RoomService::Client().SetUnsentKeysOfRoom(
        {ArmsRaceProps::LevelKey, ArmsRaceProps::WeaponKillsKey, ArmsRaceProps::LevelChangeTimeKey});
}

void ArmsRaceRpcHelper::SendLevelUp() {
    const int level = ArmsRaceProps::GetLevel(RoomService::Client().LocalPlayer());
    NetworkView()->CallBuffered(&ArmsRaceRpcHelper::LevelUpViaServer, level + 1);
}
void ArmsRaceRpcHelper::SendLevelDown() {
    const int level = ArmsRaceProps::GetLevel(RoomService::Client().LocalPlayer());
    NetworkView()->CallBuffered(&ArmsRaceRpcHelper::LevelDownViaServer, level - 1);
}

void ArmsRaceRpcHelper::LevelUpViaServer(int32_t newLevel, const Realtime::MessageInfo& info) {
    // Two kills may have brought the same level. The second call would reset the kills made since the first.
    if (info.sender && newLevel <= ArmsRaceProps::GetLevel(info.sender)) return;
    Apply(newLevel, info, _levelUp);
}
void ArmsRaceRpcHelper::LevelDownViaServer(int32_t newLevel, const Realtime::MessageInfo& info) {
    Apply(newLevel, info, _levelDown);
}

void ArmsRaceRpcHelper::Apply(int32_t newLevel, const Realtime::MessageInfo& info,
                              const LevelAction& action) {
    if (!info.sender) return;  // the player has left
    ArmsRaceProps::ApplyLevelChange(info.sender, info.Time(), newLevel);
    if (action) action(info.sender);
}

const RemoteCalls& ArmsRaceRpcHelper::GetRemoteCalls() const {
    static const auto& calls = *new RemoteCalls{
        {"LevelUpViaServer", &ArmsRaceRpcHelper::LevelUpViaServer, CallableBy::Anybody, CallEffect::Lasts},
        {"LevelDownViaServer", &ArmsRaceRpcHelper::LevelDownViaServer, CallableBy::Anybody,
         CallEffect::Lasts}};
    return calls;
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
