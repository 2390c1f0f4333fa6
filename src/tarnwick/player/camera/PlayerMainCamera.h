#pragma once

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
}

namespace Vornhelm::Tarnwick::Player {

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

  private:
    Ref<PlayerController> _player;
};

}  // namespace Vornhelm::Tarnwick::Player
