#pragma once

#include "tarnwick/weapons/WeaponController.h"

namespace Vornhelm::Tarnwick::Inventory {

/// What a player carries beside his weapons and uses without taking it in hand.
class KitController : public WeaponController {
    REFLECTED(KitController, WeaponController)

  public:
    /// It is never taken or put away: NotImplementedError.
    void Take(float time) override;
    void Put() override;

    /// Here and now.
    virtual bool CanUse() const = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory
