#pragma once

#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// The guards' tool against the bomb: the asset Weapons/DefuseKit/DefuseKit.
class DefuseKitParameters : public WeaponParameters {
    REFLECTED(DefuseKitParameters, WeaponParameters)

  public:
    /// In seconds. At 0, the bomb is defused as soon as a player begins.
    float DefuseDuration() const { return _defuseDuration; }
    /// The maximum distance from the eye to the bomb, in metres. At 0, nobody can defuse.
    float DefuseDistance() const { return _defuseDistance; }

  private:
    float _defuseDuration = 0;
    float _defuseDistance = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
