#include "engine/system/FakePlatform.h"
#include "tarnwick/main/inventory/VideoAdsManager.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick::Main::Inventory {
namespace {

class TestListener : public Component, public RewardedVideoListener {
    REFLECTED(TestListener, Component)

  public:
    void OnVideoShown() override { events += "shown "; }
    void OnVideoCompleted() override {
        events += "completed ";
        if (leaves) VideoAdsManager::Instance()->RemoveListener(this);
    }
    void OnVideoHidden() override { events += "hidden "; }
    void OnVideoAvailable() override { events += "available "; }
    void OnVideoOtherState() override { events += "other "; }

    std::string events;
    bool leaves = false;
};
FIELDS(TestListener)

class VideoAdsTest : public UiTest {
  protected:
    void Report(const char* state) { videos->Displayed.Raise(state, "tag"); }

    const std::shared_ptr<FakeRewardedVideos> videos = std::make_shared<FakeRewardedVideos>();
};

TEST_F(VideoAdsTest, NotifiesEveryListenerOnceAboutEachEvent) {
    PlatformServices::Current().rewardedVideos = videos;
    Device::Current().kind = Device::Kind::Android;
    VideoAdsManager::InitializeInstance();
    const auto manager = VideoAdsManager::Instance();
    EXPECT_FALSE(videos->publisherId.empty());
    EXPECT_EQ(videos->fetches, 1);
    EXPECT_FALSE(manager->IsAvailable());

    const auto first = SceneObject::CreateWith<TestListener>("First");
    const auto second = SceneObject::CreateWith<TestListener>("Second");
    const auto gone = SceneObject::CreateWith<TestListener>("Gone");
    for (const auto& listener : {first, second, first, gone}) manager->AddListener(listener);
    Destroy(gone->GetObject());
    Frame();
    first->leaves = true;
    for (const char* const state : {"available", "shown", "Completed", "completed", "hidden"}) Report(state);
    EXPECT_EQ(first->events, "available shown completed ");
    EXPECT_EQ(second->events, "available shown completed hidden ");
}

TEST_F(VideoAdsTest, DesktopsHaveNoVideos) {
    PlatformServices::Current().rewardedVideos = videos;
    VideoAdsManager::InitializeInstance();
    VideoAdsManager::Instance()->Fetch();
    EXPECT_EQ(videos->fetches, 0);
    EXPECT_FALSE(VideoAdsManager::Instance()->IsAvailable());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Inventory
