#pragma once

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}

namespace Vornhelm::Tarnwick::Effects {

/// assets/Settings/HighlightEffectParameters.yaml
class HighlightEffectParameters : public Asset {
    REFLECTED(HighlightEffectParameters, Asset)

  public:
    const AssetRef<Material>& EnemyMaterial() const { return _enemyMaterial; }

  private:
    AssetRef<Material> _enemyMaterial;
};

/// Makes one character stand out in the picture of the camera that it sits on.
class HighlightEffect : public Component, public CameraListener {
    REFLECTED(HighlightEffect, Component)

  public:
    /// None switches it off. Who is hidden as a whole is not shown either.
    void SetTarget(const Ref<Player::PlayerController>& target) { _target = target; }
    const Ref<Player::PlayerController>& Target() const { return _target; }

    void BeforeCameraDraws() override;

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    Ref<Camera> _camera;
    std::shared_ptr<CommandList> _commands;
    AssetRef<HighlightEffectParameters> _parameters;
    Ref<Player::PlayerController> _target;
};

}  // namespace Vornhelm::Tarnwick::Effects
