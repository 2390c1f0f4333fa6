#include "tarnwick/backend/client/engine/BrannicEngineApi.h"

#include "engine/scene/Assets.h"
#include "engine/system/Device.h"
#include "engine/system/PlatformServices.h"
#include "tarnwick/backend/client/core/BrannicClientException.h"
#include "tarnwick/backend/client/engine/BrannicEngineBridge.h"
#include "tarnwick/core/GameFixture.h"

using namespace Vornhelm::Brannic;

namespace {

class BrannicEngineApiTest : public Vornhelm::Tarnwick::GameTest {
  protected:
    BrannicEngineApiTest() {
        Engine::Assets::SetFolder("assets");
        Engine::Device::Current().applicationVersion = "1.2";
    }
    ~BrannicEngineApiTest() override { BrannicClient::Shutdown(); }

    static void OpenWith(const std::string& text) {
        Engine::PlatformServices::Current().launchPayload = text;
        BrannicEngineApi::Init();
    }
};

}  // namespace

TEST_F(BrannicEngineApiTest, TheClientLivesAsLongAsItsBridge) {
    BrannicEngineApi::Init();
    EXPECT_EQ(BrannicClient::Instance()->GameVersion(), "1.2");
    EXPECT_EQ(BrannicClient::Instance()->Platform(), BrannicPlatform::Unknown);
    EXPECT_FALSE(BrannicEngineApi::HasLaunchPayload());
    world.SetPaused(true);
    Destroy(Engine::SceneObject::Find("BrannicEngineBridge"));
    Frame();
    EXPECT_FALSE(BrannicClient::IsInitialized());
}

TEST_F(BrannicEngineApiTest, ReturnsTheLaunchPayloadOnce) {
    OpenWith(R"({"Kind": 3, "SecondText": "lobby"})");
    EXPECT_TRUE(BrannicEngineApi::HasLaunchPayload());
    const auto payload = BrannicEngineApi::TakeLaunchPayload();
    EXPECT_TRUE(payload->IsKind3() && !payload->IsKind1());
    EXPECT_EQ(payload->SecondText, "lobby");
    EXPECT_FALSE(BrannicEngineApi::TakeLaunchPayload());
}

TEST_F(BrannicEngineApiTest, ABadLaunchPayloadDoesNotStopTheStart) {
    OpenWith("{\"Kind\": ");
    EXPECT_TRUE(BrannicClient::IsInitialized());
    EXPECT_FALSE(BrannicEngineApi::HasLaunchPayload());
    EXPECT_EQ(Engine::Journal::TakeErrors().size(), 1);
}
