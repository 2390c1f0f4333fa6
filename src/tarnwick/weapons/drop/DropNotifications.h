#pragma once

namespace Vornhelm::Tarnwick::Inventory {

class WeaponParameters;

/// Is notified of the weapons that the local player drops on purpose or picks up.
class DropNotifications {
  public:
    virtual ~DropNotifications() = default;
    virtual void OnWeaponDropped(const WeaponParameters& weapon) = 0;
    virtual void OnWeaponTaken(const WeaponParameters& weapon) = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory
