#pragma once

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
}

namespace Vornhelm::Tarnwick::Player {

class CameraScopeZoomer;
class PlayerController;

/// Lets the scene's main camera look through a player's eyes: the own player's, or those of whom a spectator
/// watches. PlayerController::AttachMainCamera puts it on the camera.
class PlayerMainCamera : public Component {
    REFLECTED(PlayerMainCamera, Component)

  public:
    /// Follows this player's holder from now on, and no other any more.
    void Bind(const Ref<PlayerController>& player, const Ref<Transform>& holder);
    /// Stays where it is.
    void Unbind();
    /// Turns for a moment, by the side that the hit came from.
    void PlayHitReaction(const Hit::HitData& hitData);

    Ref<Engine::Camera> Camera() const { return GetComponent<Engine::Camera>(); }
    /// Empty while it follows nobody.
    const Ref<PlayerController>& Player() const { return _player; }

    /// From where a hit came, for CameraAnimationController: 0 the front, 2 the back, 1 and 3 the sides.
    static int SideOf(Vector3 toShooter, Vector3 forward);

  protected:
    void WhenCreated() override;

  private:
    Ref<PlayerController> _player;
    Ref<CameraScopeZoomer> _zoomer;
};

}  // namespace Vornhelm::Tarnwick::Player
