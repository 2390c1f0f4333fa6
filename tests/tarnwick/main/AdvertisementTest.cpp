#include "tarnwick/main/Advertisement.h"

#include "SocialFixture.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

TEST_F(SocialTest, PromotionCanBeLeftWhateverTheServiceSaysOfIt) {
    namespace Config = ServiceProtocol::Config;
    service->ConfigProfile().SetAll(JsonMap{{Config::Title, "News"}, {Config::Description, nullptr}});
    const auto promotion = AddTemplate<Advertisement>("UI/Promotion");
    promotion->Show();
    EXPECT_EQ(Below(*promotion, "Panel/Title")->GetComponent<Label>()->Text(), "News");
    const auto skip = Below(*promotion, "Panel/Skip")->GetComponent<Button>();
    ASSERT_TRUE(RunUntil([&] { return skip->IsInteractable(); }));
    skip->Clicked().Raise();
    EXPECT_FALSE(promotion->IsShown());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
