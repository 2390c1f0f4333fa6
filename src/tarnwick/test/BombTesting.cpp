#include "tarnwick/test/BombTesting.h"

#include "engine/physics/Physics.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/level/BombSite.h"
#include "tarnwick/level/SpawnZone.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/bomb/BombManager.h"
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

void BombTesting::InstantiatePlayer(Game::Team, const Game::SpawnPoint& spawnPoint) {
    // The master client's player plants, the others defuse. Each client has to publish its player's team.
    const auto team = RoomService::Client().IsMaster() ? Game::Team::Tr : Game::Team::Ct;
    Game::PlayerProps::SetTeam(RoomService::Client().LocalPlayer(), team);
    // Players start at a bomb site, with the two teams next to each other.
    const Vector3 site = BombManager::Instance()->BombSites().back()->Bounds().center;
    const Vector3 place = team == Game::Team::Tr ? site : site + Vector3::Left;
    const auto ground = Physics::Raycast(place, Vector3::Down, 10, 1u << GameLayers::Level);
    LevelTesting::InstantiatePlayer(
        team, ground ? Game::SpawnPoint(ground->point, Quaternion::Identity) : spawnPoint);
}

void BombTesting::OnLocalPlayerCreated(const PlayerRef& player) {
    LevelTesting::OnLocalPlayerCreated(player);
    Inventory::WeaponDropManager::Instance()->TakeFilter = [team = player->Team()](Inventory::WeaponId id) {
        return id != Inventory::WeaponId::Bomb || team == Game::Team::Tr;
    };
    const auto manager = BombManager::Instance();
    if (!manager->HasBomb() && player->Team() == Game::Team::Tr) manager->CreateBombForLocalCarrier();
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
