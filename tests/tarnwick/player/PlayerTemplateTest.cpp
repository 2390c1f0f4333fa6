#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/camera/MainCamera.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;

namespace {

class PlayerTemplates : public GameTest {};

}  // namespace

/// When a life starts, SetTeam runs on one component after the other. The weaponry then notifies its
/// listeners of the first weapon, and those whose turn came later would forget it.
TEST_F(PlayerTemplates, TheWeaponryComesAfterItsListeners) {
    const auto player = Assets::Load<PlayerController>(PlayerPaths::Prototype);
    ASSERT_TRUE(player);
    EXPECT_TRUE(player->MainCameraHolder());
    EXPECT_TRUE(player->FpsCameraHolder());

    std::vector<std::string> order;
    for (const auto& part : player->GetComponents<Controller>()) order.push_back(part->GetType().Name());
    const auto place = [&](const char* name) {
        const auto found = std::ranges::find(order, name);
        EXPECT_NE(found, order.end()) << name;
        return found - order.begin();
    };
    for (const char* listener : {"AimController", "MovementController", "ArmsAnimationController"}) {
        EXPECT_LT(place(listener), place("WeaponryController")) << listener;
    }
    EXPECT_EQ(order.back(), "PlayerOcclusionControllerSupport");
}

TEST_F(PlayerTemplates, TheLatestMainCameraIsUsed) {
    EXPECT_THROW(MainCamera::Instance(), InvalidOperationError);
    const auto first = Copy(Assets::Load<SceneObject>(PlayerPaths::MainCamera));
    const auto second = Copy(Assets::Load<SceneObject>(PlayerPaths::MainCamera));
    EXPECT_EQ(MainCamera::Instance()->GetObject(), second);
    Destroy(first);
    Frame();
    EXPECT_EQ(MainCamera::Instance()->GetObject(), second);
    Destroy(second);
    Frame();
    EXPECT_THROW(MainCamera::Instance(), InvalidOperationError);
}
