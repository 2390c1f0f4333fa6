#pragma once

#include "engine/drawing/Material.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

/// A material of a team's first-person arms. The quality set in the video settings determines which is used.
class ArmsMaterial : public Asset {
    REFLECTED(ArmsMaterial, Asset)

  public:
    const AssetRef<Engine::Material>& Material() const { return _material; }

  private:
    AssetRef<Engine::Material> _material;
};

}  // namespace Vornhelm::Tarnwick::Player
