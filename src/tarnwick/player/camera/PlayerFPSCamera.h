#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

/// Moves the camera that draws arms and weapon in first person: to the sight, with each step, with each shot,
/// a little behind each turn. PlayerController::AttachFpsCamera puts it on the camera.
class PlayerFPSCamera : public Component {
    REFLECTED(PlayerFPSCamera, Component)

  public:
    /// Follows this player's holder from now on, and no other any more.
    void Bind(const Ref<PlayerController>& player, const Ref<Transform>& holder);
    void Unbind();

    /// Outside of sights, in degrees; the player's settings say which.
    static float DefaultFieldOfView();
    /// Empty while it follows nobody.
    const Ref<PlayerController>& Player() const { return _player; }

  protected:
    void EachFrame() override;

  private:
    Ref<PlayerController> _player;
};

}  // namespace Vornhelm::Tarnwick::Player
