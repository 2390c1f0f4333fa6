#pragma once

#include "tarnwick/level/BaseZone.h"
#include "tarnwick/level/Team.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// A zone in which the players of one team can buy weapons.
class WeaponBuyZone : public BaseZone {
    REFLECTED(WeaponBuyZone, BaseZone)

  public:
    Game::Team Team() const { return _team; }
    void SetTeam(Game::Team team) { _team = team; }

  private:
    Game::Team _team = Game::Team::None;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
