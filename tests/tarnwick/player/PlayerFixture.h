#pragma once

#include "engine/scene/Assets.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerModelFactory.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Player {

/// A room in which players can spawn. It has a camera, weapons and the pool of players, but no level, no
/// ragdolls and no effects of shots.
class PlayerTest : public RoomTest {
  protected:
    void SetUp() override {
        Enter();
        // The camera looks at the spawn point: players who are out of sight are neither drawn nor animated.
        const auto camera = Copy(Assets::Load<SceneObject>(PlayerPaths::MainCamera));
        camera->GetTransform()->SetPosition(start + Vector3{0, 1, -5});
        Inventory::WeaponManager::Instance()->CreateDefault();  // each life begins with a knife
        players = PlayerManager::Instance();
        players->Initialize("CtArms", {"Guard", {"g1"}}, "TrArms", {"Raider", {"r1", "r2"}}, 1);
        pool = std::make_unique<PlayerPrefabPool>();
        RoomService::Client().SetObjectPool(pool.get());
    }
    void TearDown() override {
        RoomService::Client().SetObjectPool(nullptr);
        RoomTest::TearDown();
    }

    virtual void Enter() { EnterRoom("room"); }

    /// Spawns the local player, who looks along x.
    void Spawn(int health = 100, float protection = 0) {
        players->InstantiateLocalPlayer(Game::Team::Tr, start, Quaternion::Euler(0, 90, 0), health, 50, true,
                                        true, protection);
        ASSERT_TRUE(RunUntil([&] { return bool(players->LocalPlayer()); }));
    }

    const Vector3 start{3, 0, 0};
    Ref<PlayerManager> players;
    std::unique_ptr<PlayerPrefabPool> pool;
};

}  // namespace Vornhelm::Tarnwick::Player
