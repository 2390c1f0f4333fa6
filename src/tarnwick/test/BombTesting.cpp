#include "tarnwick/test/BombTesting.h"

#include "tarnwick/game/PlayerProps.h"
#include "tarnwick/game/bomb/BombManager.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"

namespace Vornhelm::Tarnwick::Test {

FIELDS(BombTesting)

using Inventory::Bomb::BombManager;

void BombTesting::RegisterNetworkTypes(Player::PlayerPrefabPool& pool) {
    LevelTesting::RegisterNetworkTypes(pool);
    pool.RegisterPrefab<BombManager>();
}
Routine BombTesting::PrepareSceneObjectsRoutine() {
    co_yield LevelTesting::PrepareSceneObjectsRoutine();
    co_yield BombManager::InstantiationRoutine({});
}

void BombTesting::InstantiatePlayer(Game::Team team, const Game::SpawnPoint& spawnPoint) {
    // Others count a plant or a defuse only from the side that may do it.
    Game::PlayerProps::SetTeam(RoomService::Client().LocalPlayer(), team);
    LevelTesting::InstantiatePlayer(team, spawnPoint);
}

void BombTesting::OnLocalPlayerCreated(const PlayerRef& player) {
    LevelTesting::OnLocalPlayerCreated(player);
    const auto manager = BombManager::Instance();
    if (!manager->HasBomb()) manager->CreateBombForLocalCarrier();
    player->WeaponryController()->SetWeaponById(Inventory::WeaponId::DefuseKit,
                                                Inventory::WeaponSetMode::SetAndTake);
    manager->SetListener(Ref<Inventory::Bomb::BombEventsListener>(this));
}

Routine BombTesting::RespawnRoutine(float seconds) {
    co_yield Wait::Seconds(seconds);
    if (RoomService::Client().IsMaster()) {
        BombManager::Instance()->Clear();
        Inventory::WeaponDropManager::Instance()->ClearAll();
    }
    SpawnPlayer();
}

}  // namespace Vornhelm::Tarnwick::Test
