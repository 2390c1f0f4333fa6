#pragma once

namespace Vornhelm::Tarnwick::Inventory {

class WeaponParameters;

/// Hears what the local player drops and picks up himself.
class DropNotifications {
  public:
    virtual ~DropNotifications() = default;
    virtual void OnWeaponDropped(const WeaponParameters& weapon) = 0;
    virtual void OnWeaponTaken(const WeaponParameters& weapon) = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory
