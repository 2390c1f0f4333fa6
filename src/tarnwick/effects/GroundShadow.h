#pragma once

#include "engine/scene/Asset.h"
#include "tarnwick/player/BipedMap.h"

namespace Engine {
class Billboards;
}
namespace Vornhelm::Tarnwick {
class SkinnedMeshLodGroup;
}

namespace Vornhelm::Tarnwick::Effects {

/// A bone that darkens the ground below it.
struct GroundSpot {
    RECORD(GroundSpot)
    Player::BipedMap::Bone _bone{};
    Vector2 _size;        // metres, across and along the direction of the bone
    float _height = 0;    // metres above the ground up to which the spot has its full strength
    float _reach = 1;     // metres from there to where it has disappeared
    float _strength = 0;  // 0 to 1
};

/// assets/Player/GroundShadow.yaml
class GroundShadowParameters : public Asset {
    REFLECTED(GroundShadowParameters, Asset)

  public:
    const std::vector<GroundSpot>& Spots() const { return _spots; }

  private:
    std::vector<GroundSpot> _spots;
};

/// The soft shadow under a soldier. It shows where the soldier stands, even where the sun casts no shadows.
/// All soldiers' shadows are drawn as one mesh.
class GroundShadow : public Component {
    REFLECTED(GroundShadow, Component)

  public:
    /// Adds nothing while the soldier is hidden, or not near the ground.
    void AddTo(Billboards& spots) const;

  protected:
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    AssetRef<GroundShadowParameters> _parameters;

    Ref<Player::BipedMap> _bones;
    Ref<SkinnedMeshLodGroup> _model;
};

}  // namespace Vornhelm::Tarnwick::Effects
