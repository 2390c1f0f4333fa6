#include "tarnwick/player/PlayerMaterialController.h"

#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/sync/NetworkController.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerMaterialController, _referenceUntouchableMaterial)

void PlayerMaterialController::OnReset() {
    Controller::OnReset();
    _player = ComponentExtensions::GetRequiredComponent<PlayerController>(GetObject());
    _networkController = ComponentExtensions::GetRequiredComponent<NetworkController>(GetObject());
    SetEnabled(false);
}

void PlayerMaterialController::PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::PrepareCharacterBipedMap(map);
    _ownMaterial = _player->CharacterLodGroup()->CurrentRenderer()->GetMaterial();
    _untouchableMaterial =
        PlayerManager::Instance()->GetUntouchableMaterial(_ownMaterial, _referenceUntouchableMaterial);
}

void PlayerMaterialController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    SetEnabled(false);
}

void PlayerMaterialController::PostInitialize() {
    Controller::PostInitialize();
    if (!IsUntouchable()) return;
    Show(_untouchableMaterial);
    SetEnabled(true);
}

void PlayerMaterialController::EachFrame() {
    if (!IsFps() && IsUntouchable()) return;
    Show(_ownMaterial);
    SetEnabled(false);
}

void PlayerMaterialController::OnReturnToPool() {
    Controller::OnReturnToPool();
    Show(_ownMaterial);
    SetEnabled(false);
}

bool PlayerMaterialController::IsUntouchable() const {
    return PlayerPropertyKeys::IsUntouchableAt(_player->RoomPlayer(),
                                               _networkController->LastSerializeTime());
}

void PlayerMaterialController::Show(const AssetRef<Material>& material) {
    for (const auto& renderer : _player->CharacterLodGroup()->Renderers()) renderer->SetMaterial(material);
}

}  // namespace Vornhelm::Tarnwick::Player
