#include "tarnwick/main/Advertisement.h"

#include "SocialFixture.h"
#include "engine/text/Localization.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

TEST_F(SocialTest, PromotionCanBeLeftWhateverTheServiceSaysOfIt) {
    namespace Config = ServiceProtocol::Config;
    service->ConfigProfile().SetAll(
        JsonMap{{Config::Title, "News"},
                {Config::Description, nullptr},
                {Config::Languages, JsonMap{{"Spanish", JsonMap{{Config::Title, "Noticias"}}}}}});
    const auto promotion = AddTemplate<Advertisement>("UI/Promotion");
    promotion->Show();
    EXPECT_EQ(Below(*promotion, "Panel/Title")->GetComponent<Label>()->Text(), "News");
    Engine::Localization::SetLanguage("Spanish");
    promotion->Show();
    EXPECT_EQ(Below(*promotion, "Panel/Title")->GetComponent<Label>()->Text(), "Noticias");
    const auto skip = Below(*promotion, "Panel/Skip")->GetComponent<Button>();
    ASSERT_TRUE(RunUntil([&] { return skip->IsInteractable(); }));
    skip->Clicked().Raise();
    EXPECT_FALSE(promotion->IsShown());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
