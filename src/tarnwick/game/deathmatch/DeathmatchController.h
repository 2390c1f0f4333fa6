#pragma once

#include "tarnwick/game/GameController.h"

namespace Vornhelm::Tarnwick::Game::Deathmatch {

/// Two teams shoot each other for some minutes, and come back at once.
class DeathmatchController : public GameController {
    REFLECTED(DeathmatchController, GameController)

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

}  // namespace Vornhelm::Tarnwick::Game::Deathmatch
