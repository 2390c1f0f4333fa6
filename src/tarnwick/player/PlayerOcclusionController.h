#pragma once

#include "tarnwick/occlusion/ObjectOccludee.h"
#include "tarnwick/player/Controller.h"

namespace Engine {
class CharacterCapsule;
}
namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}

namespace Vornhelm::Tarnwick::Player::Occlusion {

/// Says where a player can be seen: in which box, and at which points of his body.
class PlayerOcclusionController : public Tarnwick::Occlusion::Dynamic::ObjectOccludee {
    REFLECTED(PlayerOcclusionController, ObjectOccludee)

  public:
    void ResetState() override;
    Engine::Bounds GetBounds() const override;
    std::vector<Vector3> GetTestPoints(const Vector3& cameraPosition) const override;
    void OnSeenFrom(float distance) override;

    const Ref<PlayerController>& Player() const { return _player; }

  private:
    /// (to the side, height above his feet) in metres, on a plane that faces the camera; at least six.
    std::vector<Vector2> _hitPoints;
    Ref<CharacterCapsule> _capsule;
    Ref<PlayerController> _player;
};

/// Lets a player's occludee live as long as he does: others are looked for in each frame, and so is the own
/// player in third person. In first person he is always seen.
class PlayerOcclusionControllerSupport : public Controller {
    REFLECTED(PlayerOcclusionControllerSupport, Controller)

  public:
    void OnReset() override;
    void SetViewMode(Player::ViewMode viewMode) override;
    void SetTeam(Game::Team team) override;
    void PostInitialize() override;
    void OnReturnToPool() override;

  private:
    void ApplyViewMode();

    Ref<PlayerOcclusionController> _occludee;
};

}  // namespace Vornhelm::Tarnwick::Player::Occlusion
