#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {
class GunController;
}
namespace Vornhelm::Tarnwick::Inventory::Weapon {
struct GunSightViewParameters;
}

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
    /// A gun with a collimator sight, which comes to the eye.
    void ShowThroughSight(const Inventory::Gun::GunController& gun, const Vector3PairMessage& rest);
    Vector3 Shake(const Inventory::Weapon::GunSightViewParameters& view);
    Vector3 Kick(const Inventory::Weapon::GunSightViewParameters& view,
                 const Inventory::Gun::GunController& gun);
    Vector3 TurningLag(const Inventory::Weapon::GunSightViewParameters& view);

    Ref<PlayerController> _player;
    int _lastShotCount = -1;
    Vector2 _formerKick, _kick;  // the directions of the last two shots
    float _shakePhase = 0;       // 0 to 1
    Vector3 _shake, _turnLag;
    Vector3 _formerAngles;
};

}  // namespace Vornhelm::Tarnwick::Player
