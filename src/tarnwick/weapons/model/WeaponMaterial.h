#pragma once

#include "engine/drawing/Material.h"

namespace Vornhelm::Tarnwick::Inventory {

/// A weapon's look without a skin, in one of four qualities. The assets are Weapons/NAME/NAME_Material0 to 3.
class WeaponMaterial : public Engine::Asset {
    REFLECTED(WeaponMaterial, Asset)

  public:
    const Engine::AssetRef<Engine::Material>& MainMaterial() const { return _mainMaterial; }

  private:
    Engine::AssetRef<Engine::Material> _mainMaterial;
};

}  // namespace Vornhelm::Tarnwick::Inventory
