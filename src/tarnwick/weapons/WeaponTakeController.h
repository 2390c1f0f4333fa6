#pragma once

#include "tarnwick/player/Controller.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponryController;

/// Picks up weapons at the local player's feet if their slot is free.
class WeaponTakeController : public Player::Controller {
    REFLECTED(WeaponTakeController, Player::Controller)

  public:
    static constexpr float TakeDistance = 1;  // metres
    /// For this many seconds, players ignore what they have dropped. Otherwise they would run into it and
    /// pick it up again.
    static constexpr float OwnDropPickupDelay = 2;

    void OnReset() override;
    void SetTeam(Game::Team team) override;
    void PostInitialize() override;
    void OnReturnToPool() override;

  protected:
    void EachFrame() override;

  private:
    Ref<WeaponryController> _weaponry;
    bool _isBound = false;
};

}  // namespace Vornhelm::Tarnwick::Inventory
