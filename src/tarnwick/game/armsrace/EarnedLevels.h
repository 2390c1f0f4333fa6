#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

struct ArmsRaceWeapon;

/// Who has made the kills that his next level takes. Everybody tells of his own levels, and a changed game
/// would have won after a few kills. So each client counts for all players: they see the same kills in the
/// same order, and agree.
class EarnedLevels {
  public:
    enum class Kill {
        Worthless,  // not with the weapon of his level
        Counts,
        BringsLevel,
    };
    /// Somebody has killed, while that rung of the ladder was his.
    Kill Count(const RoomPlayer& shooter, const ArmsRaceWeapon& rung, Inventory::WeaponId weapon,
               bool isLeaderKilled);

    /// This client may have missed a kill of his: it believes his next level.
    void Believe(const RoomPlayer& player) { _players.Add(player->ActorNumber()); }
    /// Whether he may have his next level.
    bool Has(const RoomPlayer& player) const { return _players.Contains(player->ActorNumber()); }
    /// He has another level, or has left.
    void Forget(const RoomPlayer& player) { _players.Remove(player->ActorNumber()); }

  private:
    Engine::OrderedSet<int32_t> _players;  // by actor number
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
