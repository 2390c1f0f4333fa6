#pragma once

#include "engine/runtime/Ref.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponController;
}

namespace Vornhelm::Tarnwick::Player {

/// A component of a player that hears which weapon he has in his hand now. WeaponryController tells
/// it, on all clients.
class WeaponChangeListener {
  public:
    virtual ~WeaponChangeListener() = default;
    virtual void OnWeaponChanged(const Engine::Ref<Inventory::WeaponController>& weapon) = 0;
};

}  // namespace Vornhelm::Tarnwick::Player
