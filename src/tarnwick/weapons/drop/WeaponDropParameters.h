#pragma once

#include "engine/physics/PhysicsMaterial.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory {

/// How weapons fly and what they sound like: assets/Settings/WeaponDrops.
class WeaponDropParameters : public Asset {
    REFLECTED(WeaponDropParameters, Asset)

  public:
    /// Of the throw, in newtons; 0 lets weapons fall at the player's feet.
    int Force() const { return _force; }
    const AssetRef<PhysicsMaterial>& Material() const { return _material; }
    const std::string& DropCollisionEvent() const { return _dropCollisionEvent; }
    const std::string& TakeEvent() const { return _takeEvent; }

  private:
    int _force = 0;
    AssetRef<PhysicsMaterial> _material;
    std::string _dropCollisionEvent, _takeEvent;
};

}  // namespace Vornhelm::Tarnwick::Inventory
