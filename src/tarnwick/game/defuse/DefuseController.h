#pragma once

#include "tarnwick/game/GameController.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// Rounds: the raiders plant a bomb, the guards prevent it.
class DefuseController : public GameController {
    REFLECTED(DefuseController, GameController)

  public:
    bool HasWeaponBuy() const override;
    bool IsWeaponBuyOpen() const override;
    bool CanBuyWeapon(const Inventory::WeaponParameters& weapon) const override;

  protected:
    bool UsesWeaponDrops() const override;
    State::GameStateFactory CreateStateFactory() override;
    void SetupStateMachine(State::GameStateMachine& machine) override;
    bool CanSpawn() const override;
    Routine CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) override;
    Routine CreateSuicideRoutine() override;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
