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

/// Provides the bounds of a player, and the points on the body that are tested for visibility.
class PlayerOcclusionController : public Tarnwick::Occlusion::Dynamic::ObjectOccludee {
    REFLECTED(PlayerOcclusionController, ObjectOccludee)

  public:
    void ResetState() override;
    Engine::Bounds GetBounds() const override;
    std::vector<Vector3> GetTestPoints(const Vector3& cameraPosition) const override;
    void OnSeenFrom(float distance) override;

    const Ref<PlayerController>& Player() const { return _player; }

  private:
    /// (sideways offset, height above the feet) in metres, on a plane that faces the camera. The first six
    /// are the head, both shoulders, both legs and the feet: GetTestPoints relies on this order.
    std::vector<Vector2> _hitPoints;
    Ref<CharacterCapsule> _capsule;
    Ref<PlayerController> _player;
};

/// Ties a player's occludee to the player's life. In third person, the player is tested for visibility each
/// frame; in first person, the player is always visible.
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
