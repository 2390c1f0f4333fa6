#include "tarnwick/main/MainController.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/main/MenuFixture.h"
#include "tarnwick/main/lobby/LobbyFlow.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

/// The whole menu.
class MainControllerTest : public MenuTest {
  protected:
    MainControllerTest() {
        world.SetSceneReader(ReadSceneFile);
        Scene::Load(SectionNames::Main);
        EXPECT_TRUE(RunUntil([] { return MainController::IsReady(); }));
    }
};

TEST_F(MainControllerTest, ShowsANewPartyEvenIfSettingsOrMessagesAreOpen) {
    const auto settings = Settings::SettingsController::Instance();
    const auto messages = Messages::MessagesController::Instance();
    settings->Open();
    messages->Open();
    Finish(Lobby::LobbyFlow::CreateLobby());
    EXPECT_TRUE(Friends::FriendsController::Instance()->IsOpened());
    EXPECT_FALSE(settings->IsOpened());
    EXPECT_FALSE(messages->IsOpened());
}

TEST_F(MainControllerTest, ReturningToThePlayTabClosesTheModeDialog) {
    const Ref<Play::PlayController> tab = Play::PlayController::Instance();
    const auto modes = FindDescendant(*tab, "GameModeDialog")->GetComponent<Play::GameModeDialog>();
    modes->Show();
    MainController::GetInstance()->OpenFriendRequests();  // through a banner, which the dialog does not cover
    tab->Open();
    EXPECT_FALSE(modes->IsShown());
}

TEST_F(MainControllerTest, AFriendsMenuStaysOpenWhenTheFriendChanges) {
    const auto friends = FindDescendant(*Play::PlayController::Instance(), "Friends/List")
                             ->GetComponent<Friends::FriendsScrollView>();
    friends->SelectIndex(0);
    const Skerrow::UserRef chosen = friends->PlayerOfMenu();
    ASSERT_TRUE(chosen);
    skerrow->FriendChanged().Invoke(chosen);
    Frame();
    EXPECT_TRUE(friends->PlayerOfMenu());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
