#include "servers/players/TestPlayer.h"
#include "tarnwick/main/SocialFixture.h"
#include "tarnwick/main/friends/FriendsController.h"
#include "tarnwick/main/friends/PlayerRecordComparer.h"
#include "tarnwick/main/friends/actions/FriendActions.h"
#include "tarnwick/ui/Dialogs.h"

namespace Vornhelm::Tarnwick::Main::Friends {
namespace {

using enum Brannic::RelationshipStatus;
using Brannic::RelationshipStatus;

std::string Names(const std::vector<UserRef>& users) {
    std::string names;
    for (const UserRef& user : users) names += (user ? user->Name() : "nobody") + " ";
    return names;
}

TEST(PlayerRecordComparer, SortsByStatusAndThenByName) {
    std::vector<UserRef> users = {nullptr};
    for (const char* const record :
         {"0;1;Off;;;", "3;2;Away;;;", "1;3;Alice;;;", "2;4;Busy;;;", "1;5;bob;;;", "1;6;Zed;;;"}) {
        users.push_back(Skerrow::ParsePlayerRecord(record));
    }
    PlayerRecordComparer::SortDescending(users);
    EXPECT_EQ(Names(users), "bob Zed Alice Away Off Busy nobody ");
}

const std::string FriendsPage = "FriendsPage/Party/Alone/Place/People";

template <class Fixture>
class FriendsFixture : public Fixture {
  protected:
    void OpenTab() {
        tab = this->template LoadTab<FriendsController>("Friends");
        tab->Init();
        tab->Open();
        this->Frame(2);
    }
    /// Returns the names that the list shows.
    template <class List>
    static std::string Shown(const Ref<List>& list) {
        std::vector<UserRef> users;
        for (const auto& slot : list->GetRows()) {
            if (slot.View->IsShown()) users.push_back(slot.Model);
        }
        return Names(users);
    }
    Ref<SceneObject> Find(const std::string& path) const {
        return this->FindDescendant(*tab, path)->GetObject();
    }
    void TapOn(const std::string& path) { this->Tap(this->CenterOf(*Find(path)->GetTransform())); }

    Ref<FriendsController> tab;
};

class FriendsTest : public FriendsFixture<SocialTest> {};

TEST_F(FriendsTest, OffersOnlyActionsThatFitTheRelationship) {
    SetProfile({"0;p2;Bo;;;"});
    const auto offered = [](const char* record, RelationshipStatus relationship) {
        const UserRef user = Skerrow::ParsePlayerRecord(record);
        user->SetRelationship(relationship);
        std::string kinds;
        for (const FriendActionKind kind : FriendActions::Kinds()) {
            if (FriendActions::CanExecute(kind, user)) kinds += EnumName(kind) + " ";
        }
        return kinds;
    };
    EXPECT_EQ(offered("0;p3;Cy;;;", None), "AddFriend InviteFriendToLobby SendMessage ");
    EXPECT_EQ(offered("0;p3;Cy;;;", RequestInitiator),
              "AddFriend IgnoreFriend InviteFriendToLobby SendMessage ");
    EXPECT_EQ(offered("0;p3;Cy;;;", RequestRecipient), "RevokeFriend InviteFriendToLobby SendMessage ");
    EXPECT_EQ(offered("0;p3;Cy;;;", Blocked), "UnblockFriend InviteFriendToLobby SendMessage ");
    EXPECT_EQ(offered("0;p2;Bo;;;", None), "RemoveFriend InviteFriendToLobby SendMessage ");
    EXPECT_EQ(offered("0;p1;Me;;;", None), "InviteFriendToLobby ");

    // Players in a match or a party can be joined. Members of the player's own party are not invited to it.
    EXPECT_EQ(offered("1;p2;Bo;;party;", None),
              "RemoveFriend InviteFriendToLobby JoinGameOrLobby SendMessage ");
    EXPECT_EQ(offered("1;p2;Bo;;;fra%Defuse-1", None),
              "RemoveFriend InviteFriendToLobby JoinGameOrLobby SendMessage ");
    namespace Party = ServiceProtocol::Lobby;
    service->Profile().Data().Set(ServiceProtocol::Profile::Lobby,
                                  JsonMap{{Party::Type, 2},
                                          {Party::Owner, "p1"},
                                          {Party::Flag, 1},
                                          {Party::Members, JsonList{"1;p1;Me;;;", "1;p2;Bo;;party;"}},
                                          {Party::Invited, JsonList{"1;p3;Cy;;;"}},
                                          {Party::Data, JsonMap{}}});
    EXPECT_EQ(offered("1;p2;Bo;;party;", None), "RemoveFriend KickLobbyMember SendMessage ");
    EXPECT_EQ(offered("1;p3;Cy;;;", None), "AddFriend InviteFriendToLobby RevokeLobbyInvite SendMessage ");
}

TEST_F(FriendsTest, ListsFriendsAndKeepsThemUpToDate) {
    SetProfile({"0;p2;xABy;;;", "1;p3;Cy;;;", "3;ab;Dee;;;", "1;AB;Eve;;;"});
    OpenTab();
    const auto list = Find(FriendsPage + "/List")->GetComponent<FriendsScrollView>();
    const auto counter = Find("FriendsPage/Party/Alone/Count")->GetComponent<Label>();
    const auto search = Find(FriendsPage + "/Search")->GetComponent<TextInput>();
    EXPECT_EQ(Shown(list), "Eve Cy Dee xABy ");
    EXPECT_EQ(counter->Text(), "Online: 2 / 4");
    TakePicture("Friends");

    search->SetText("a\u200Cb");  // an invisible character that occurs in Persian names
    TapOn(FriendsPage + "/Find");
    EXPECT_EQ(Shown(list), "Dee xABy ");
    EXPECT_EQ(counter->Text(), "Online: 2 / 4");

    Tap(CenterOf(*list->GetRows()[0].View));
    const Ref<FriendActionPopupMenu> menu = SceneObject::FindAnywhere<FriendActionPopupMenu>();
    ASSERT_TRUE(menu);
    const auto change = [&](const std::string& record) {
        SetProfile({"1;p2;xABy;;;", record});
        service->FriendChanged().Invoke(Skerrow::ParsePlayerRecord(record));
        Frame();
    };
    change("1;ab;Dee;;party;");
    EXPECT_TRUE(menu->IsShown()) << "the menu closed because its friend changed";
    TakePicture("FriendMenu");
    menu->Hide();
    Frame();
    EXPECT_EQ(Shown(list), "xABy Dee ");

    Tap(CenterOf(*list->GetRows()[1].View));
    EXPECT_TRUE(menu->IsShown());
    SetProfile({"1;p2;xABy;;;"});
    service->FriendChanged().Invoke(Skerrow::ParsePlayerRecord("1;p2;xABy;;;"));
    EXPECT_FALSE(menu->IsShown());  // its player is gone
    EXPECT_EQ(Shown(list), "xABy ");
    EXPECT_EQ(counter->Text(), "Online: 1 / 1");

    TapOn("Tabs/Requests");
    tab->Close();
    tab->Open();
    EXPECT_EQ(search->Text(), "");
    EXPECT_TRUE(Find("FriendsPage")->IsActive());

    Destroy(tab->GetObject());  // as when a match begins
    Frame(2);
    service->FriendChanged().Invoke(Skerrow::ParsePlayerRecord("1;p2;xABy;;;"));
}

TEST_F(FriendsTest, IgnoresABlankSearchAndReportsAFailedOne) {
    OpenTab();
    TapOn("Tabs/Find");
    Frame(2);
    const auto failed = Find("FindPage/List/Error");
    Find("FindPage/Search")->GetComponent<TextInput>()->SetText(" ");
    TapOn("FindPage/Find");
    Frame(2);
    EXPECT_FALSE(failed->IsActive());
    Find("FindPage/Search")->GetComponent<TextInput>()->SetText("Cy");
    TapOn("FindPage/Find");
    Frame(2);
    EXPECT_TRUE(failed->IsActive());  // there is no service
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    TakePicture("FindFailed");
}

class FriendsServiceTest : public FriendsFixture<SocialServiceTest> {
  protected:
    FriendsServiceTest() {
        AddTemplate<Dialogs>("UI/Dialogs");
        OpenTab();
    }
    /// Waits until a page lists these names.
    void ExpectShown(const std::string& page, const std::string& names) {
        const Ref<SceneObject> list = Find(page + "/List");
        const auto shown = [&] {
            const auto pages = list->GetComponent<FriendsPagingScrollView>();
            return pages ? Shown(pages) : Shown(list->GetComponent<FriendsScrollView>());
        };
        EXPECT_TRUE(RunUntil([&] { return shown() == names; })) << shown() << " instead of " << names;
        Frame();
    }
    void TapOnFirst(const std::string& page, const std::string& button) {
        TapOn(page + "/List/Content/Row0/" + button);
    }
};

TEST_F(FriendsServiceTest, AcceptingARequestAddsAFriend) {
    EXPECT_EQ(tab->BadgeCount(), 1);
    ExpectShown(FriendsPage, "Iris ");
    tab->SelectRequestsTab();
    ExpectShown("RequestsPage", "Marek ");
    TakePicture("Requests");
    TapOnFirst("RequestsPage", "Action");
    ExpectShown("RequestsPage", "");
    EXPECT_EQ(tab->BadgeCount(), 0);

    // A tap on the banner about another request updates the page, even if it is already open.
    const auto bo =
        Servers::TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "bo");
    bo->Ask({{"kind", "befriend"}, {"id", service->GetLocalPlayer()->Id()}});
    tab->SelectRequestsTab();
    ExpectShown("RequestsPage", Servers::TestPlayer::Field(bo->profile, "name").AsText() + " ");
    TapOn("Tabs/Friends");
    ExpectShown(FriendsPage, "Marek Iris ");
}

TEST_F(FriendsServiceTest, APageThatArrivesAfterItsTabHasClosedIsIgnored) {
    tab->SelectRequestsTab();
    tab->Close();
    const auto later = service->GetConversations();
    EXPECT_TRUE(RunUntil([&] { return later.IsCompleted(); }));
    Frame(2);
    tab->Open();
    tab->SelectRequestsTab();
    ExpectShown("RequestsPage", "Marek ");
}

TEST_F(FriendsServiceTest, AStrangerCanBeFoundAndAskedAndTheRequestWithdrawn) {
    TapOn("Tabs/Find");
    Find("FindPage/Search")->GetComponent<TextInput>()->SetText("juno");
    TapOn("FindPage/Find");
    ExpectShown("FindPage", "Juno ");
    TakePicture("Found");
    TapOnFirst("FindPage", "Action");
    const Ref<SceneObject> done = Find("FindPage/List/Content/Row0/Done");
    EXPECT_TRUE(RunUntil([&] { return done->IsActive(); }));
    EXPECT_FALSE(Find("FindPage/List/Content/Row0/Action")->IsActive());
    TakePicture("Asked");

    TapOn("Tabs/Requests");
    ExpectShown("RequestsPage", "Marek ");
    TapOn("RequestsPage/Filters/Outgoing");
    ExpectShown("RequestsPage", "Juno ");
    TakePicture("Sent");
    TapOnFirst("RequestsPage", "Action");
    ExpectShown("RequestsPage", "");
}

TEST_F(FriendsServiceTest, ARequestThatFailedCanBeSentAgain) {
    TapOn("Tabs/Find");
    Find("FindPage/Search")->GetComponent<TextInput>()->SetText("juno");
    TapOn("FindPage/Find");
    ExpectShown("FindPage", "Juno ");
    service->Close();
    TapOnFirst("FindPage", "Action");
    EXPECT_TRUE(RunUntil([] { return !Journal::TakeErrors().empty(); }));
    Frame(5);
    EXPECT_TRUE(Find("FindPage/List/Content/Row0/Action")->IsActive());
    EXPECT_FALSE(Find("FindPage/List/Content/Row0/Done")->IsActive());
}

TEST_F(FriendsServiceTest, ARequestThatTheServiceRefusedCanBeSentAgain) {
    const UserRef stranger = Skerrow::ParsePlayerRecord("1;1;Bo;;;");
    const auto canAsk = [&] { return FriendActions::CanExecute(FriendActionKind::AddFriend, stranger); };
    for (int i = 0; i < 20; i++) Finish(service->SendPlayerAction("1"));  // the limit per hour
    FriendActions::Execute(FriendActionKind::AddFriend, stranger, nullptr);
    EXPECT_FALSE(canAsk());
    EXPECT_TRUE(RunUntil(canAsk)) << "the refused request is still shown as sent";
}

TEST_F(FriendsServiceTest, AFriendIsRemovedOnlyAfterConfirmation) {
    const UserRef iris = service->GetFriends().at(0);
    const auto remove = [&](size_t answer) {
        FriendActions::Execute(FriendActionKind::RemoveFriend, iris, nullptr);
        Frame();
        const auto dialog = SceneObject::FindAnywhere<UI::Dialog>();
        Tap(CenterOf(*dialog->GetObject()->FindAllInDescendants<Button>().at(answer)));
        Frame(20);
    };
    ExpectShown(FriendsPage, "Iris ");
    remove(1);
    ExpectShown(FriendsPage, "Iris ");
    remove(0);
    ExpectShown(FriendsPage, "");
    EXPECT_EQ(Find("FriendsPage/Party/Alone/Count")->GetComponent<Label>()->Text(), "Online: 0 / 0");
    EXPECT_TRUE(RunUntil([&] { return FriendActions::CanExecute(FriendActionKind::AddFriend, iris); }))
        << "a removed friend cannot be added again in an open chat";
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Friends
