#include "servers/players/TestPlayer.h"
#include "tarnwick/main/SocialFixture.h"
#include "tarnwick/main/lobby/LobbyInviteDialog.h"
#include "tarnwick/main/lobby/LobbyTypeSelectDialog.h"
#include "tarnwick/ui/Dialogs.h"

namespace Vornhelm::Tarnwick::Main::Lobby {
namespace {

class LobbyTypeSelectDialogTest : public UiTest {};

TEST_F(LobbyTypeSelectDialogTest, ReportsTheSelectedTypeOnce) {
    const auto dialog = AddTemplate<LobbyTypeSelectDialog>("UI/LobbyTypeSelectDialog");
    std::vector<LobbyType> selected;
    for (const std::string name : {"Buttons/Public", "Buttons/Friends", "Close", "Buttons/Private"}) {
        dialog->Show([&](LobbyType type) { selected.push_back(type); });
        Frame(2);
        TakePicture("LobbyType");
        Tap(CenterOf(*FindDescendant(*dialog, "Panel/" + name)));
        EXPECT_FALSE(dialog->IsShown());
    }
    EXPECT_EQ(selected, (std::vector{LobbyType::Public, LobbyType::FriendsOnly, LobbyType::Private}));
}

/// Another player has a party and has invited the local player.
class LobbyInviteDialogTest : public SocialServiceTest {
  protected:
    using InviteRef = LobbyInviteDialog::InviteRef;

    LobbyInviteDialogTest() {
        overlay = AddRectangle("Overlay", {0, 0, 1920, 1080});
        Add<Image>("Settings", {0, 0, 1920, 1080});  // came to the front when it was opened
        host->Ask({{"kind", "createLobby"}});
        host->Ask({{"kind", "inviteLobby"}, {"id", service->GetLocalPlayer()->Id()}});
    }
    static InviteRef MakeInvite(const std::string& lobbyId, const std::string& record = "1;p2;Wren;;;") {
        return std::make_shared<Brannic::LobbyInvite>(lobbyId, Skerrow::ParsePlayerRecord(record), 1);
    }
    void Open(const InviteRef& invite) {
        dialog->Show(invite, {dialog.Get(), [this] {
                                  closed++;
                                  hadJoinedWhenClosed = service->IsInLobby();
                              }});
        Frame(2);
    }
    void TapOn(const std::string& path) { Tap(CenterOf(*FindDescendant(*dialog, "Panel/" + path))); }
    std::string HostsLobbyId() { return store.Players().Get(std::stoll(host->id)).lobby; }
    /// Returns the number of invited players after the party's next change.
    size_t CountInvited() {
        return Servers::TestPlayer::Field(host->Next("lobby_update"), "lobby/invited").AsList().size();
    }

    const std::unique_ptr<Servers::TestPlayer> host =
        Servers::TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "host");
    Ref<RectTransform> overlay;
    const Ref<LobbyInviteDialog> dialog = AddTemplate<LobbyInviteDialog>("UI/LobbyInviteDialog");
    int closed = 0;
    bool hadJoinedWhenClosed = false;
};

TEST_F(LobbyInviteDialogTest, ClosingSendsNoAnswerAndTheLastInvitationCounts) {
    EXPECT_THROW(static_cast<View&>(*dialog).Show(), NotSupportedError);
    int replaced = 0;
    dialog->Show(MakeInvite("a"), {dialog.Get(), [&] { replaced++; }});
    EXPECT_TRUE(dialog->GetTransform()->IsChildOf(overlay));
    Open(MakeInvite("b", "1;p3;Sorrel;;;"));
    EXPECT_EQ(FindDescendant(*dialog, "Panel/Title")->GetComponent<Label>()->Text(), "Sorrel");
    TakePicture("LobbyInvite");
    TapOn("Close");
    EXPECT_FALSE(dialog->IsShown());
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(replaced, 0);
    EXPECT_TRUE(OpenDialogs().empty());
    EXPECT_FALSE(service->IsInLobby());
}

TEST_F(LobbyInviteDialogTest, AcceptingJoinsThePartyBeforeTheDialogCloses) {
    Open(MakeInvite(HostsLobbyId()));
    TapOn("Buttons/Accept");
    EXPECT_TRUE(RunUntil([&] { return closed == 1; }));
    EXPECT_TRUE(hadJoinedWhenClosed);
    EXPECT_FALSE(dialog->IsShown());

    // When switching parties, the player has to confirm, and stays if the other party no longer exists.
    Open(MakeInvite("gone"));
    TapOn("Buttons/Accept");
    Frame(2);
    const Ref<Dialog> question = SceneObject::FindAnywhere<Dialog>();
    ASSERT_TRUE(question);
    TakePicture("LobbyQuestion");
    Tap(CenterOf(*question->GetObject()->FindAllInDescendants<Button>()[0]));
    EXPECT_TRUE(RunUntil([&] { return closed == 2; }));
    EXPECT_TRUE(service->IsInLobby());
}

TEST_F(LobbyInviteDialogTest, DecliningNotifiesTheParty) {
    EXPECT_EQ(CountInvited(), 0u);
    EXPECT_EQ(CountInvited(), 1u);
    Open(MakeInvite(HostsLobbyId()));
    TapOn("Buttons/Decline");
    EXPECT_TRUE(RunUntil([&] { return closed == 1; }));
    EXPECT_FALSE(service->IsInLobby());
    EXPECT_EQ(CountInvited(), 0u);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Lobby
