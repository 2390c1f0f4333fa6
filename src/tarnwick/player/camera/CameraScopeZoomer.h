#pragma once

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

/// Zooms the camera in while the player looks through a sight.
class CameraScopeZoomer : public Component {
    REFLECTED(CameraScopeZoomer, Component)

  public:
    /// Null restores the normal field of view.
    void Bind(const Ref<PlayerController>& player);

  protected:
    void EachFrame() override;

  private:
    void ZoomTo(float fieldOfView, float speed);

    float _fov = 60;  // degrees, without a sight
    Ref<PlayerController> _player;
};

}  // namespace Vornhelm::Tarnwick::Player
