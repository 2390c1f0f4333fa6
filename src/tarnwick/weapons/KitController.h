#pragma once

#include "tarnwick/weapons/WeaponController.h"

namespace Vornhelm::Tarnwick::Inventory {

/// An item that players carry in addition to their weapons, and use without taking it in hand.
class KitController : public WeaponController {
    REFLECTED(KitController, WeaponController)

  public:
    /// Kits are never taken or put away: these throw NotImplementedError.
    void Take(float time) override;
    void Put() override;

    /// Whether the kit can be used here and now.
    virtual bool CanUse() const = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory
