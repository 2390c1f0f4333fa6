#include "engine/canvas/Button.h"
#include "engine/runtime/Journal.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/SocialFixture.h"
#include "tarnwick/main/lobby/LobbyMembersView.h"
#include "tarnwick/main/lobby/LobbySearchGameView.h"
#include "tarnwick/main/lobby/LobbyToolbar.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Lobby {
namespace {

using Brannic::BackendLobby;

class LobbyMembersViewTest : public SocialTest {
  protected:
    LobbyMembersViewTest() { Inventory::InventoryManager::InitializeInstance(); }

    static BackendLobby::Users MakeUsers(int first, int last) {
        BackendLobby::Users users;
        for (int i = first; i <= last; i++) {
            const std::string number = std::to_string(i);
            users.push_back(Skerrow::ParsePlayerRecord("1;p" + number + ";" + number + ";;;"));
        }
        return users;
    }
    void SetLobby(int maxMembers, int members, int invited, BackendLobby::DataMap data = {}) {
        view->SetLobby(BackendLobby("", "p2", "", LobbyType::Public, true, maxMembers, std::move(data),
                                    MakeUsers(1, members), MakeUsers(members + 1, members + invited), nullptr,
                                    nullptr));
        Frame(2);
    }
    /// Returns the visible slots: the owner as [name], invited players as (name), empty slots as -.
    std::string Shown() const {
        std::string text;
        for (const auto& slot : SceneObject::FindAllAnywhere<LobbyMemberView>()) {
            const auto name = FindDescendant(*slot, "Name")->GetComponent<Label>();
            const bool isLeader = FindDescendant(*slot, "Leader")->GetObject()->IsActive();
            const bool isJoined = name->GetColor() == joinedColor;
            EXPECT_EQ(FindDescendant(*slot, "Avatar")->GetObject()->IsActive(), bool(slot->Member()));
            text += !slot->Member() ? "-"
                    : isLeader      ? "[" + name->Text() + "]"
                    : isJoined      ? name->Text()
                                    : "(" + name->Text() + ")";
        }
        return text;
    }
    static Ref<Image> BadgeAt(size_t place) {
        return FindDescendant(*SceneObject::FindAllAnywhere<LobbyMemberView>()[place], "Badge")
            ->GetComponent<Image>();
    }

    const Ref<LobbyMembersView> view = AddTemplate<LobbyMembersView>("UI/LobbyMembers");
    const Color joinedColor = FindDescendant(*view, "Places/Member/Name")->GetComponent<Label>()->GetColor();
};

TEST_F(LobbyMembersViewTest, PutsTheOwnerFirstAndInvitedPlayersLast) {
    SetLobby(5, 3, 1);
    EXPECT_EQ(Shown(), "[2]13(4)-");
    SetLobby(5, 4, 3);
    EXPECT_EQ(Shown(), "[2]134(5)");
    SetLobby(6, 2, 1);
    EXPECT_EQ(Shown(), "[2]1(3)-------");
    view->Hide();
    view->Show();
    EXPECT_EQ(Shown(), "");
}

TEST_F(LobbyMembersViewTest, ShowsBadgesOnlyForValidBadgeIds) {
    SetLobby(5, 4, 0, {{"badgep2", "102"}, {"badgep1", "301"}, {"badgep3", "gold"}});
    EXPECT_TRUE(BadgeAt(0)->IsEnabled() && BadgeAt(0)->GetSprite());
    EXPECT_TRUE(BadgeAt(1)->IsEnabled() && !BadgeAt(1)->GetSprite());  // a case, not a badge
    EXPECT_FALSE(BadgeAt(2)->IsEnabled());
    EXPECT_FALSE(BadgeAt(3)->IsEnabled());
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);  // gold
}

TEST_F(LobbyMembersViewTest, ATapOpensTheActionsForAMember) {
    SetLobby(5, 2, 0);
    const auto tapOn = [&](size_t place) {
        Tap(CenterOf(*SceneObject::FindAllAnywhere<LobbyMemberView>()[place]));
        return bool(SceneObject::FindAnywhere<Friends::FriendActionPopupMenu>());
    };
    EXPECT_FALSE(tapOn(2));  // empty
    EXPECT_TRUE(tapOn(0));
}

class LobbyToolbarTest : public UiTest {
  protected:
    std::string TextOf(const std::string& part) const {
        return FindDescendant(*toolbar, part + "/Text")->GetComponent<Label>()->Text();
    }
    /// Returns the parts that respond to a tap.
    std::string Tapped() {
        tapped.clear();
        Frame(2);
        for (const char* const part : {"Mode", "Levels", "Type"}) {
            Tap(CenterOf(*FindDescendant(*toolbar, std::string(part) + "/Text/Side/Icon")));
        }
        return tapped;
    }

    const Ref<LobbyToolbar> toolbar = AddTemplate<LobbyToolbar>("UI/LobbyToolbar");
    std::string tapped;
};

TEST_F(LobbyToolbarTest, ShowsTheOptionsAndLetsTheOwnerChangeThem) {
    using Terms = LocalizationTerms::Lobby;
    EXPECT_EQ(Tapped(), "");
    toolbar->SetGameModeAction({toolbar.Get(), [this] { tapped += "mode "; }});
    toolbar->SetLevelsAction({toolbar.Get(), [this] { tapped += "levels "; }});
    toolbar->SetLobbyTypeAction({toolbar.Get(), [this] { tapped += "type "; }});

    toolbar->ShowOptions("Defuse", {"Harbor", "Quarry"}, LobbyType::Private, true);
    EXPECT_EQ(TextOf("Mode"), "Defuse");
    EXPECT_EQ(TextOf("Levels"), "Harbor, Quarry");
    EXPECT_EQ(TextOf("Type"), Terms::Text2());
    EXPECT_EQ(Tapped(), "mode levels type ");

    toolbar->ShowOptions("Defuse", {"Harbor"}, LobbyType::Public, true);
    EXPECT_EQ(TextOf("Levels"), Terms::Text3());
    EXPECT_EQ(Tapped(), "mode type ");

    toolbar->ShowOptions("Defuse", {}, LobbyType::FriendsOnly, false);
    EXPECT_EQ(TextOf("Levels"), Terms::Text3());
    EXPECT_EQ(Tapped(), "mode ");
    EXPECT_THROW(toolbar->ShowOptions("", {}, LobbyType::Invisible, true), ArgumentError);

    toolbar->ShowNoOptions();
    EXPECT_EQ(TextOf("Type"), LocalizationTerms::Common::Text4());
}

class LobbyTestSceneTest : public UiTest {};

TEST_F(LobbyTestSceneTest, TheSearchReplacesTheButtons) {
    world.SetSceneReader(ReadSceneFile);
    Scene::Load("LobbyTest");
    for (const Vector2 size : {Vector2{1280, 720}, {2340, 1080}, {1024, 768}}) {
        SetScreen(int(size.x), int(size.y));
        Frame(3);
        const std::string suffix = "-" + ToText(int(size.x));
        TakePicture("Lobby" + suffix);
        const auto start = SceneObject::Find("Start");
        Tap(CenterOf(*start->GetTransform()));
        Frame(2);
        const auto search = SceneObject::FindAnywhere<LobbySearchGameView>();
        ASSERT_TRUE(search);
        EXPECT_FALSE(SceneObject::Find("Toolbar") || SceneObject::Find("Start"));
        TakePicture("Search" + suffix);
        search->SetCancelVisible(false);
        EXPECT_FALSE(search->CancelButton()->GetObject()->IsActive());
        search->SetCancelVisible(true);
        Tap(CenterOf(*search->CancelButton()));
        EXPECT_FALSE(search->IsShown());
        EXPECT_TRUE(SceneObject::Find("Toolbar") && SceneObject::Find("Start"));
        for (const std::string button : {"Levels", "Type", "ShowInvite"}) {
            const auto object = SceneObject::Find(button);
            Tap(CenterOf(*object->GetTransform()));
            Frame(2);
            TakePicture(button + suffix);
            Tap(CenterOf(*SceneObject::FindAnywhere<CloseButton>()));
            EXPECT_FALSE(SceneObject::FindAnywhere<CloseButton>()) << button;
        }
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Lobby
