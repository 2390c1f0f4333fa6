#pragma once

#include "engine/drawing/Material.h"
#include "tarnwick/player/Controller.h"

namespace Vornhelm::Tarnwick::Player {

class NetworkController;
class PlayerController;

/// Changes a character's material while spawn protection lasts.
class PlayerMaterialController : public Controller {
    REFLECTED(PlayerMaterialController, Controller)

  public:
    void OnReset() override;
    void PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) override;
    void SetTeam(Game::Team team) override;
    void PostInitialize() override;
    void OnReturnToPool() override;

  protected:
    void EachFrame() override;

  private:
    bool IsUntouchable() const;
    void Show(const AssetRef<Material>& material);

    AssetRef<Material> _referenceUntouchableMaterial;
    Ref<PlayerController> _player;
    Ref<NetworkController> _networkController;
    AssetRef<Material> _ownMaterial, _untouchableMaterial;
};

}  // namespace Vornhelm::Tarnwick::Player
