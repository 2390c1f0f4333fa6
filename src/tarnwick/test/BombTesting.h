#pragma once

#include "tarnwick/test/LevelTesting.h"
#include "tarnwick/weapons/bomb/BombEventsListener.h"

namespace Vornhelm::Tarnwick::Test {

/// The scene BombTest: LevelTest with a bomb. The first player plants it, and the others defuse it. A player
/// who is alone can do both. When the bomb has exploded or been defused, everybody respawns.
class BombTesting : public LevelTesting, public Inventory::Bomb::BombEventsListener {
    REFLECTED(BombTesting, LevelTesting)

  protected:
    void RegisterNetworkTypes(Player::PlayerPrefabPool& pool) override;
    Routine PrepareSceneObjectsRoutine() override;
    void InstantiatePlayer(Game::Team team, const Game::SpawnPoint& spawnPoint) override;
    void OnLocalPlayerCreated(const PlayerRef& player) override;

    void OnPlantOutsideSite() override {}
    void OnPlanting() override {}
    void OnDefusing() override {}
    void OnBombPlanted(const RoomPlayer& planter, float detonationSeconds) override {}
    void OnBombBeep() override {}
    void OnBombExploded(const RoomPlayer& planter) override { StartRoutine(RespawnRoutine(3)); }
    void OnBombDefused(const RoomPlayer& defuser, float secondsLeft) override {
        StartRoutine(RespawnRoutine(3));
    }

  private:
    Routine RespawnRoutine(float seconds);
};

}  // namespace Vornhelm::Tarnwick::Test
