#pragma once

#include "tarnwick/player/PlayerRowComparer.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

/// The players' progress in an arms race.
///
/// None of it is sent. Each client writes the levels into its own copy of the players' tables when the calls
/// of `ArmsRaceRpcHelper` arrive. Everybody gets these in the same order, including late joiners. Kills are
/// only counted by the player's own client.
class ArmsRaceProps {
  public:
    /// Scoreboards show the level as the player's score.
    static constexpr const char* LevelKey = PlayerProps::ScoreKey;
    static constexpr const char* WeaponKillsKey = "WeaponKills";
    static constexpr const char* LevelChangeTimeKey = "LevelChangeTime";

    /// Returns the index of the player's current weapon on the ladder, or the ladder's length for a player
    /// who has finished.
    static int GetLevel(const RoomPlayer& player);
    /// Returns the local player's kills with the current weapon; 0 for other players.
    static int GetWeaponKills(const RoomPlayer& player);
    /// Adds a kill and returns the new number.
    static int AddWeaponKill(const RoomPlayer& player);
    /// In seconds of server time; 0 if the level has never changed.
    static double GetLevelChangeTime(const RoomPlayer& player);

    /// Sets the level, with a minimum of 0, and resets the kills. Raises PlayerPropertiesChanged on this
    /// client.
    static void ApplyLevelChange(const RoomPlayer& player, double time, int level);

    /// The best player first. Equal players keep their order.
    static RoomPlayers SortByRank(const RoomPlayers& players);
};

/// Ranks players by level, then by who reached it first.
class ArmsRacePlayerComparer : public PlayerRowComparer {
  public:
    int Compare(const RoomPlayer& a, const RoomPlayer& b) const override;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
