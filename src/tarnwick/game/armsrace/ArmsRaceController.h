#pragma once

#include "tarnwick/game/GameController.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

/// Each kill brings the next weapon; who has used them all wins.
class ArmsRaceController : public GameController {
    REFLECTED(ArmsRaceController, GameController)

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

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
