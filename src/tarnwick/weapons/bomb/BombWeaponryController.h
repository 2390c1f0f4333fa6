#pragma once

#include "tarnwick/player/Controller.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// Tells BombManager which character is the local player's.
class BombWeaponryController : public Player::Controller {
    REFLECTED(BombWeaponryController, Player::Controller)

  public:
    void PostInitialize() override;
    void OnReturnToPool() override;

  private:
    bool _isBound = false;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
