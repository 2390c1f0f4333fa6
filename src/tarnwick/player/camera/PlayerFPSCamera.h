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

/// Moves the camera that draws the arms and the weapon in first person. While the player aims through a
/// collimator sight, the camera moves to the sight, sways with each step, kicks with each shot and lags a
/// little behind each turn. PlayerController::AttachFpsCamera adds this component to the camera.
class PlayerFPSCamera : public Component {
    REFLECTED(PlayerFPSCamera, Component)

  public:
    /// Attaches the camera to `holder`, a part of this player, and detaches it from any former player.
    void Bind(const Ref<PlayerController>& player, const Ref<Transform>& holder);
    void Unbind();

    /// Returns the field of view from the player's settings, in degrees. Guns with a collimator sight have
    /// their own.
    static float DefaultFieldOfView();
    /// Null while the camera follows nobody.
    const Ref<PlayerController>& Player() const { return _player; }

  protected:
    void EachFrame() override;

  private:
    /// Moves the camera for a gun with a collimator sight, so that the sight comes up to the eye.
    void ShowThroughSight(const Inventory::Gun::GunController& gun, const Vector3PairMessage& rest);
    Vector3 Shake(const Inventory::Weapon::GunSightViewParameters& view);
    Vector3 Kick(const Inventory::Weapon::GunSightViewParameters& view,
                 const Inventory::Gun::GunController& gun);
    Vector3 TurningLag(const Inventory::Weapon::GunSightViewParameters& view);

    Ref<PlayerController> _player;
    int _lastShotCount = -1;
    Vector2 _formerKick, _kick;  // the directions of the last two kicks
    float _shakePhase = 0;       // 0 to 1
    Vector3 _shake, _turnLag;
    Vector3 _formerAngles;
};

}  // namespace Vornhelm::Tarnwick::Player
