#include "tarnwick/game/armsrace/EarnedLevels.h"

#include "tarnwick/game/armsrace/ArmsRaceController.h"
#include "tarnwick/game/armsrace/ArmsRaceProps.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

EarnedLevels::Kill EarnedLevels::Count(const RoomPlayer& shooter, const ArmsRaceWeapon& rung,
                                       Inventory::WeaponId weapon, bool isLeaderKilled) {
    const bool isKnife = weapon == Inventory::WeaponId::Knife;
    if (!isKnife && weapon != rung.Id()) return Kill::Worthless;
    // Exactly as many: further kills before the new level is back bring no second one.
    const bool isEnough = ArmsRaceProps::AddWeaponKill(shooter) == rung.Score();
    if (!isKnife && !isEnough && !isLeaderKilled) return Kill::Counts;
    _players.Add(shooter->ActorNumber());
    return Kill::BringsLevel;
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
