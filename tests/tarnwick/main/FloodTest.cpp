#include <span>

#include "engine/scene/Scene.h"
#include "engine/scene/Templates.h"
#include "servers/players/TestPlayer.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/main/MenuFixture.h"

#include "tarnwick/main/MainController.h"
#include "tarnwick/main/messages/PartyInvites.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

using namespace ServiceProtocol;
using Servers::TestPlayer;

/// The whole menu, and strangers who try to disrupt it.
class FloodTest : public MenuTest {
  protected:
    FloodTest() {
        world.SetSceneReader(ReadSceneFile);
        Scene::Load(SectionNames::Main);
        EXPECT_TRUE(RunUntil([] { return MainController::IsReady(); }));
        me = skerrow->GetLocalPlayer()->Id();
        for (int i = 0; i < 12; i++) strangers.push_back(AddPlayer("stranger" + std::to_string(i)));
    }
    std::unique_ptr<TestPlayer> AddPlayer(const std::string& token) const {
        return TestPlayer::SignedIn("ws://" + address + ":" + std::to_string(players->Port()) + "/", token);
    }

    std::string me;
    std::vector<std::unique_ptr<TestPlayer>> strangers;
};

TEST_F(FloodTest, InvitationsFromStrangersAreRateLimited) {
    strangers.resize(8);  // the service only lets ten invitations from one network through at once
    const auto invite = [&](const std::unique_ptr<TestPlayer>& stranger) {
        stranger->Ask({{Key::Kind, Request::CreateLobby}});
        stranger->Ask({{Key::Kind, Request::InviteLobby}, {Key::Id, me}});
    };
    invite(strangers[0]);
    Ref<Lobby::LobbyInviteDialog> dialog;
    const auto isShown = [&] { return bool(dialog = SceneObject::FindAnywhere<Lobby::LobbyInviteDialog>()); };
    ASSERT_TRUE(RunUntil(isShown));
    const Ref<Label> name = FindDescendant(*dialog, "Panel/Title")->GetComponent<Label>();
    const std::string first = name->Text();
    const auto chats = [&] { return Messages::PartyInvites::Pending().Count(); };
    for (const auto& stranger : strangers) invite(stranger);
    ASSERT_TRUE(RunUntil([&] { return chats() == strangers.size(); }));
    EXPECT_EQ(name->Text(), first) << "another invitation appeared under the finger";

    dialog->Hide();
    // Players who close an invitation by mistake can be invited again.
    int invitations = 1;
    for (int i = 0; i < 10; i++) {
        const auto sender = Skerrow::ParsePlayerRecord("1;" + strangers[1]->id + ";Spoiler;;;");
        MainController::GetInstance()->ShowLobbyInvite(
            std::make_shared<Brannic::LobbyInvite>("lobby", sender, i));
        if (!isShown()) continue;
        invitations++;
        dialog->Hide();
    }
    EXPECT_GE(invitations, 2);
    EXPECT_LT(invitations, 5);
}

TEST_F(FloodTest, FloodsOfMessagesAndRequestsDoNotBlockThePlayersOwnRequests) {
    // The service limits messages from strangers more strictly than those from friends.
    const std::span others(strangers), writers = others.first(10), askers = others.subspan(10);
    for (const auto& writer : writers) {
        writer->Ask({{Key::Kind, Request::Befriend}, {Key::Id, me}});
        Finish(skerrow->SendPlayerAction(writer->id));
    }
    Messages::MessagesController::Instance()->OpenChatWith(skerrow->GetFriends().at(0));
    for (int i = 0; i < 5; i++) {
        for (const auto& writer : writers) {
            writer->Send({{Key::Kind, Request::Send}, {Key::Id, me}, {Key::Value, "Buy!"}});
        }
        for (const auto& asker : askers) {
            asker->Send({{Key::Kind, i % 2 ? Request::Unfriend : Request::Befriend}, {Key::Id, me}});
        }
        Frame(10);
    }
    ASSERT_TRUE(RunUntil([&] { return skerrow->GetUnreadMessageCount() >= 50; }));
    EXPECT_FALSE(Finish(skerrow->Request(JsonMap{{Key::Kind, Request::Conversations}})).IsNull());
    Frame(10);
    EXPECT_LE(OpenDialogs().size(), 1u);  // "One moment", while the list loads
}

TEST_F(FloodTest, BannersAndInvitationsFromAFriendAreRateLimited) {
    const auto& spoiler = strangers[0];
    spoiler->Ask({{Key::Kind, Request::Befriend}, {Key::Id, me}});
    Finish(skerrow->SendPlayerAction(spoiler->id));
    const auto sender = Skerrow::ParsePlayerRecord("1;" + spoiler->id + ";Spoiler;;;");
    ASSERT_TRUE(skerrow->IsFriend(spoiler->id));
    const Ref<MainController> menu = MainController::GetInstance();
    int banners = 0, invitations = 0;
    for (int i = 0; i < 20; i++) {
        menu->ShowMessageNotification({std::make_shared<Brannic::ChatMessage>(
            Brannic::ChatMessage{.Sender = sender, .Text = "Hey", .Time = i, .IsRead = false})});
        if (const auto banner = SceneObject::FindAnywhere<NotificationView>()) {
            banners++;
            banner->Hide();
        }
        menu->ShowLobbyInvite(std::make_shared<Brannic::LobbyInvite>("lobby", sender, i));
        if (const auto dialog = SceneObject::FindAnywhere<Lobby::LobbyInviteDialog>()) {
            invitations++;
            dialog->Hide();
        }
    }
    EXPECT_GE(banners, 5);
    EXPECT_LT(banners, 15);
    EXPECT_GE(invitations, 3);
    EXPECT_LT(invitations, 10);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
