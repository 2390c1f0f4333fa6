#pragma once

#include "engine/physics/PhysicsMaterial.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory {

/// How dropped weapons fly, and their sounds: assets/Settings/WeaponDrops.yaml.
class WeaponDropParameters : public Asset {
    REFLECTED(WeaponDropParameters, Asset)

  public:
    /// The force of the throw, in newtons. At 0, weapons fall at the player's feet.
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
