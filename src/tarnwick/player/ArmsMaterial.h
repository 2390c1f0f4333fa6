#pragma once

#include "engine/drawing/Material.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

/// What a team's first-person arms look like, for one quality of the player's video settings.
class ArmsMaterial : public Asset {
    REFLECTED(ArmsMaterial, Asset)

  public:
    const AssetRef<Engine::Material>& Material() const { return _material; }

  private:
    AssetRef<Engine::Material> _material;
};

}  // namespace Vornhelm::Tarnwick::Player
