#include "tarnwick/game/armsrace/ArmsRaceRpcHelper.h"

#include "tarnwick/game/armsrace/ArmsRaceProps.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

FIELDS(ArmsRaceRpcHelper)

void ArmsRaceRpcHelper::PostInitialize(const Realtime::List&) {
    // Who writes the last level into his own table has not won.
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
    if (!info.sender) return;
    // Two kills may have brought the same level. The second call would take the kills since then from him.
    if (newLevel <= ArmsRaceProps::GetLevel(info.sender)) return Refuse(info);
    // Nobody climbs more than one level at once, whatever he says.
    Apply(newLevel, ArmsRaceProps::GetLevel(info.sender) + 1, info, _levelUp);
}
void ArmsRaceRpcHelper::LevelDownViaServer(int32_t newLevel, const Realtime::MessageInfo& info) {
    if (info.sender) Apply(newLevel, ArmsRaceProps::GetLevel(info.sender), info, _levelDown);
}

void ArmsRaceRpcHelper::Apply(int32_t newLevel, int32_t highest, const Realtime::MessageInfo& info,
                              const LevelAction& action) {
    ArmsRaceProps::SetLevel(info.sender, info.Time(), std::min(newLevel, highest));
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
