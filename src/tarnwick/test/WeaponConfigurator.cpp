#include "tarnwick/test/WeaponConfigurator.h"

#include "engine/runtime/Journal.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/test/CharacterFollowCamera.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

FIELDS(WeaponConfigurator, _ctArms, _ctCharacters, _weaponId, _clip, _normalizedTime)

void WeaponConfigurator::Prepare() const {
    if (!Main::Inventory::InventoryManager::HasInstance())
        Main::Inventory::InventoryManager::InitializeInstance();
    WeaponManager::Instance()->CreateDefault();
    Player::PlayerManager::Instance()->Initialize(_ctArms, _ctCharacters, _ctArms, _ctCharacters, 0);
}

void WeaponConfigurator::Configure() {
    Prepare();
    Journal::Info("A soldier shows weapon " + EnumName(_weaponId));
    const auto players = Player::PlayerManager::Instance();
    const Ref<SceneObject> object =
        players->GetFromPool(players->GetRandomModelId(Game::Team::Ct), {1054, 6235, 691}, {});
    _player = object->GetComponent<Player::PlayerController>();
    _player->SwitchToTpsView();
    _player->SetCharacterVisible(true);
    _player->WeaponryController()->SetWeapon(WeaponManager::Instance()->GetWithEquippedSkin(_weaponId),
                                             WeaponSetMode::SetAndTake);
    _player->WeaponryController()->CurrentWeapon()->AnimationController()->SetEnabled(true);
    _tool = GetObject()->AddComponent<WeaponAnimationTool>();
    _tool->Setup(_player);
    _tool->SelectClip(_clip);
    _tool->SetTime(_normalizedTime);
    for (const auto& camera : SceneObject::FindAllAnywhere<CharacterFollowCamera>())
        camera->SetTarget(_player->GetTransform());
}

void WeaponConfigurator::EachFrame() {
    if (_tool) _tool->Play();
}

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
