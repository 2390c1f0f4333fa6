#pragma once

#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// The guards' tool against the bomb: the asset Weapons/DefuseKit/DefuseKit.
class DefuseKitParameters : public WeaponParameters {
    REFLECTED(DefuseKitParameters, WeaponParameters)

  public:
    /// Seconds; at 0 whoever reaches the bomb has defused it.
    float DefuseDuration() const { return _defuseDuration; }
    /// Metres from the eye to the bomb at most; at 0 nobody can defuse.
    float DefuseDistance() const { return _defuseDistance; }

  private:
    float _defuseDuration = 0;
    float _defuseDistance = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
