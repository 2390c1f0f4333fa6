#include "tarnwick/game/armsrace/ArmsRaceProps.h"

#include <algorithm>

#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/room/RoomCallbackDispatch.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

using Player::PlayerPropertyKeys;

int ArmsRaceProps::GetLevel(const RoomPlayer& player) {
    return PlayerPropertyKeys::Get(player, LevelKey, 0);
}
int ArmsRaceProps::GetWeaponKills(const RoomPlayer& player) {
    return PlayerPropertyKeys::Get(player, WeaponKillsKey, 0);
}
int ArmsRaceProps::AddWeaponKill(const RoomPlayer& player) {
    player->Properties()->Put(WeaponKillsKey, GetWeaponKills(player) + 1);
    return GetWeaponKills(player);
}
double ArmsRaceProps::GetLevelChangeTime(const RoomPlayer& player) {
    return PlayerPropertyKeys::Get(player, LevelChangeTimeKey, 0.0);
}

void ArmsRaceProps::ApplyLevelChange(const RoomPlayer& player, double time, int level) {
    const Realtime::Value newLevel = std::max(level, 0);
    player->Properties()->Put(WeaponKillsKey, 0);
    player->Properties()->Put(LevelChangeTimeKey, time);
    player->Properties()->Put(LevelKey, newLevel);
    RoomCallbackDispatch::Dispatch(RoomCallbackKind::PlayerPropertiesChanged,
                                   {player, Realtime::MakeTable({{LevelKey, newLevel}})});
}

RoomPlayers ArmsRaceProps::SortByRank(const RoomPlayers& players) {
    return ArmsRacePlayerComparer().SortByRank(players);
}

int ArmsRacePlayerComparer::Compare(const RoomPlayer& a, const RoomPlayer& b) const {
    const int byLevel = Engine::Compare(ArmsRaceProps::GetLevel(a), ArmsRaceProps::GetLevel(b));
    if (byLevel != 0) return byLevel;
    return Engine::Compare(ArmsRaceProps::GetLevelChangeTime(b), ArmsRaceProps::GetLevelChangeTime(a));
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
