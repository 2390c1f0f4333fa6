#pragma once

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
}

namespace Vornhelm::Tarnwick::Player {

class CameraScopeZoomer;
class PlayerController;

/// Makes the scene's main camera look through a player's eyes: the local player's, or those of the player
/// whom a spectator watches. PlayerController::AttachMainCamera adds this component to the camera.
class PlayerMainCamera : public Component {
    REFLECTED(PlayerMainCamera, Component)

  public:
    /// Attaches the camera to `holder`, a part of this player, and detaches it from any former player.
    void Bind(const Ref<PlayerController>& player, const Ref<Transform>& holder);
    /// Leaves the camera where it is.
    void Unbind();
    /// Turns the camera for a moment, depending on the side that the hit came from.
    void PlayHitReaction(const Hit::HitData& hitData);

    Ref<Engine::Camera> Camera() const { return GetComponent<Engine::Camera>(); }
    /// Null while the camera follows nobody.
    const Ref<PlayerController>& Player() const { return _player; }

    /// Returns where a hit came from, for CameraAnimationController: 0 the front, 2 the back, 1 and 3 the
    /// sides.
    static int SideOf(Vector3 toShooter, Vector3 forward);

  protected:
    void WhenCreated() override;

  private:
    Ref<PlayerController> _player;
    Ref<CameraScopeZoomer> _zoomer;
};

}  // namespace Vornhelm::Tarnwick::Player
