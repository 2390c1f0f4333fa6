#pragma once

#include "engine/runtime/Ref.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponController;
}

namespace Vornhelm::Tarnwick::Player {

/// Implemented by a player's components that need to know which weapon the player holds. Called by
/// WeaponryController, on all clients.
class WeaponChangeListener {
  public:
    virtual ~WeaponChangeListener() = default;
    virtual void OnWeaponChanged(const Engine::Ref<Inventory::WeaponController>& weapon) = 0;
};

}  // namespace Vornhelm::Tarnwick::Player
