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

/// Highlights one character in the picture of the camera on the same object.
class HighlightEffect : public Component, public CameraListener {
    REFLECTED(HighlightEffect, Component)

  public:
    /// Null switches the effect off. A completely hidden character is not highlighted.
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
