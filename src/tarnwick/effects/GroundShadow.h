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

/// A bone that keeps light from the ground below it.
struct GroundSpot {
    RECORD(GroundSpot)
    Player::BipedMap::Bone _bone{};
    Vector2 _size;        // metres, across and along the way that the bone looks
    float _height = 0;    // metres above the ground up to which it darkens with all its strength
    float _reach = 1;     // metres from there to where it darkens nothing any more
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

/// The soft darkness under a soldier: it tells where he stands, also where the sun's shadows do not reach.
/// Those of all soldiers are drawn as one mesh.
class GroundShadow : public Component {
    REFLECTED(GroundShadow, Component)

  public:
    /// Nothing while he is hidden, or nowhere near the ground.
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
