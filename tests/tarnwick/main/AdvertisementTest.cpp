#include "tarnwick/main/Advertisement.h"

#include "SocialFixture.h"
#include "engine/runtime/TcpSocket.h"
#include "engine/text/Localization.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

TEST_F(SocialTest, AnIncompleteAdvertisementCanBeSkipped) {
    namespace Config = ServiceProtocol::Config;
    service->ConfigProfile().SetAll(
        JsonMap{{Config::Title, "News"},
                {Config::Description, nullptr},
                {Config::Languages, JsonMap{{"Spanish", JsonMap{{Config::Title, "Noticias"}}}}}});
    const auto promotion = AddTemplate<Advertisement>("UI/Promotion");
    promotion->Show();
    EXPECT_EQ(FindDescendant(*promotion, "Panel/Title")->GetComponent<Label>()->Text(), "News");
    Engine::Localization::SetLanguage("Spanish");
    promotion->Show();
    EXPECT_EQ(FindDescendant(*promotion, "Panel/Title")->GetComponent<Label>()->Text(), "Noticias");
    const auto skip = FindDescendant(*promotion, "Panel/Skip")->GetComponent<Button>();
    ASSERT_TRUE(RunUntil([&] { return skip->IsInteractable(); }));
    skip->Clicked().Raise();
    EXPECT_FALSE(promotion->IsShown());
}

TEST_F(SocialTest, APictureThatNeverArrivesDoesNotHoldUpThePlayer) {
    TcpListener silent("127.0.0.1", 0);
    service->ConfigProfile().SetAll(
        JsonMap{{ServiceProtocol::Config::Banner, Format("http://127.0.0.1:{0}/banner.jpg", silent.Port())}});
    const auto promotion = AddTemplate<Advertisement>("UI/Promotion");
    promotion->Show();
    Frame(400);
    EXPECT_TRUE(FindDescendant(*promotion, "Panel/Skip")->GetComponent<Button>()->IsInteractable());
    silent.Close();
    const auto loading = FindDescendant(*promotion, "Panel/Picture/Loading")->GetObject();
    EXPECT_TRUE(RunUntil([&] { return !loading->IsActiveSelf(); }));
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
