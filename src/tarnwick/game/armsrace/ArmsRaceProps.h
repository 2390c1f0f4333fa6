#pragma once

#include "tarnwick/player/PlayerRowComparer.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

/// How far each player has come in an arms race.
///
/// None of it is sent. Each client writes it into its own copy of the players' tables when the calls of
/// `ArmsRaceRpcHelper` arrive, which come to everybody in one order, newcomers included.
class ArmsRaceProps {
  public:
    /// Match lists show the level as the player's points.
    static constexpr const char* LevelKey = PlayerProps::ScoreKey;
    static constexpr const char* WeaponKillsKey = "WeaponKills";
    static constexpr const char* LevelChangeTimeKey = "LevelChangeTime";

    /// The place of his present weapon on the ladder, from 0 on; who has finished has its length.
    static int GetLevel(const RoomPlayer& player);
    /// Kills with that weapon, as far as this client has seen them.
    static int GetWeaponKills(const RoomPlayer& player);
    /// One more; gives how many there are now.
    static int AddWeaponKill(const RoomPlayer& player);
    /// In seconds of the server's time; 0 when he has never changed.
    static double GetLevelChangeTime(const RoomPlayer& player);

    /// His kills count from 0 again. Below 0 counts as 0. Tells all room callbacks of this client.
    static void ApplyLevelChange(const RoomPlayer& player, double time, int level);

    /// The best first; equal ones keep their order.
    static RoomPlayers SortByRank(const RoomPlayers& players);
};

/// Who stands higher on the ladder, or came there first.
class ArmsRacePlayerComparer : public PlayerRowComparer {
  public:
    int Compare(const RoomPlayer& a, const RoomPlayer& b) const override;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
