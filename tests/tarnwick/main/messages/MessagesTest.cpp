#include <optional>

#include "tarnwick/main/SocialFixture.h"
#include "tarnwick/main/messages/MessagesController.h"
#include "tarnwick/main/messages/PartyInvites.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/ui/Dialogs.h"

namespace Vornhelm::Tarnwick::Main::Messages {
namespace {

constexpr std::int64_t Minute = 60'000, Day = 24 * 60 * Minute;
constexpr std::int64_t Noon = 20'000 * Day + 12 * 60 * Minute;  // noon, 4 October 2024

using MessageRef = ChatMessagesView::MessageRef;

TEST(ChatMessageItem, ItemsWithTheSamePartnerAreEqual) {
    const auto ann = Skerrow::ParsePlayerRecord("1;p7;Ann;;;"), bo = Skerrow::ParsePlayerRecord("1;p8;Bo;;;");
    const auto chat = [](const Skerrow::UserRef& user, int unread) {
        return std::make_shared<Brannic::Conversation>(user, "hi", 5, unread);
    };
    const ChatMessageItem invited(chat(ann, 0), std::make_shared<Brannic::LobbyInvite>("l", ann, 3));
    EXPECT_EQ(invited, ChatMessageItem(chat(ann, 2)));
    EXPECT_EQ(invited.Time(), 3);
    EXPECT_FALSE(invited == ChatMessageItem(chat(bo, 0)));
    EXPECT_FALSE(invited == ChatMessageItem());
    EXPECT_THROW(ChatMessageItem(nullptr), ArgumentNullError);
}

/// Messages that the test delivers, page by page.
class History : public Component, public PageSource<MessageRef> {
    REFLECTED(History, Component)
  public:
    void GetCount(Action<int>, Failed) override {}
    void GetPage(int page, int pageSize, Action<const std::vector<MessageRef>&> loaded,
                 Failed failed) override {
        asked.push_back(page);
        const auto first = messages.begin() + std::min<long>(long(messages.size()), page * pageSize);
        const auto end = messages.begin() + std::min<long>(long(messages.size()), (page + 1) * pageSize);
        answer = [=, items = std::vector(first, end)] { loaded(items); };
        fail = [=] { failed(Error("no").ToPointer()); };
    }
    std::vector<MessageRef> messages;  // the newest first
    std::vector<int> asked;
    std::function<void()> answer, fail;
};
FIELDS(History)

class ChatTest : public SocialTest {
  protected:
    ChatTest() {
        DateTime::SetTimeZone(0);
        DateTime::SetNow(Noon);
        tab = LoadTab<MessagesController>("Messages");
        tab->GetObject()->SetActive(true);
        view = tab->GetObject()->FindInDescendants<ChatMessagesView>(true);
        history = SceneObject::CreateWith<History>("History");
        view->SetSource(Ref<PageSource<MessageRef>>(history), 20);
    }
    ~ChatTest() override {
        DateTime::SetTimeZone({});
        DateTime::SetNow({});
    }

    /// Adds messages, one every 12 minutes up to now.
    void Write(int count) {
        for (int i = 0; i < count; i++) history->messages.push_back(Message(Format("<{0}>", i), i));
    }
    MessageRef Message(const std::string& text, int age) {
        return std::make_shared<Brannic::ChatMessage>(
            Brannic::ChatMessage{.Sender = ann, .Text = text, .Time = Noon - age * 12 * Minute});
    }
    void ShowChatWith(const Skerrow::UserRef& user) {
        view->ShowChat(ChatMessageItem(std::make_shared<Brannic::Conversation>(user, "", 0, 0)));
    }
    std::string Text() const { return FindDescendant(*view, "Messages/Text")->GetComponent<Label>()->Text(); }
    int Count(std::string_view part) const {
        const std::string text = Text();
        int count = 0;
        for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) count++;
        return count;
    }
    Ref<ScrollArea> Area() const { return FindDescendant(*view, "Messages")->GetComponent<ScrollArea>(); }

    Ref<MessagesController> tab;
    Ref<ChatMessagesView> view;
    Ref<History> history;
    Skerrow::UserRef ann = Skerrow::ParsePlayerRecord("1;p7;Ann;;;"),
                     bo = Skerrow::ParsePlayerRecord("1;p8;Bo;;;");
};

TEST_F(ChatTest, ScrollingUpLoadsOlderPages) {
    Write(65);  // back to 23:12 of the day before
    ShowChatWith(ann);
    history->answer();
    Frame(3);
    EXPECT_EQ(history->asked, std::vector{0});  // the latest messages are visible, not the top
    EXPECT_NEAR(Area()->VerticalPosition(), 0, 0.001f);
    TakePicture("Chat");

    // A message that arrives in between shifts all others by one.
    const MessageRef latest = Message("latest", 0);
    view->AppendMessage(*latest);
    history->messages.insert(history->messages.begin(), latest);
    for (const int page : {1, 2, 3}) {
        Area()->SetVerticalPosition(1);
        Frame(2);
        EXPECT_EQ(history->asked.back(), page);
        history->answer();
        Frame();
    }
    Area()->SetVerticalPosition(1);
    Frame(3);
    EXPECT_EQ(history->asked.size(), 4u);  // there are no more
    EXPECT_EQ(Count("<b>Ann</b>"), 66);
    EXPECT_LT(Text().find("3 October 2024"), Text().find("Today"));
    EXPECT_EQ(Count("Today"), 1);
}

TEST_F(ChatTest, ShowsMoreAboutFriendsThanAboutStrangers) {
    SetProfile({"1;p7;Ann;;;"});
    const Ref<Label> title = FindDescendant(*view, "Toolbar/Name")->GetComponent<Label>();
    ShowChatWith(ann);
    EXPECT_NE(title->Text().find("In the menu"), std::string::npos) << title->Text();
    ShowChatWith(bo);
    EXPECT_NE(title->Text().find("Online"), std::string::npos) << title->Text();
}

TEST_F(ChatTest, AFailedPageIsOnlyLoadedAgainOnRequest) {
    Write(5);
    ShowChatWith(ann);
    history->fail();
    const MessageRef latest = Message("latest", 0);
    view->AppendMessage(*latest);
    history->messages.insert(history->messages.begin(), latest);
    const Ref<Transform> error = FindDescendant(*view, "Error");
    Frame(3);
    EXPECT_TRUE(error->GetObject()->IsActive());
    EXPECT_EQ(history->asked.size(), 1u);
    TakePicture("ChatFailed");
    Tap(CenterOf(*error->FindChild("Retry")));
    history->answer();
    EXPECT_FALSE(error->GetObject()->IsActive());
    EXPECT_EQ(Count("<b>Ann</b>"), 6);
}

TEST_F(ChatTest, ShowsAMessageThatArrivesWhileTheFirstPageIsLoading) {
    Write(5);
    ShowChatWith(ann);
    const auto withoutIt = history->answer;
    history->messages.insert(history->messages.begin(), Message("latest", 0));
    view->AppendMessage(*history->messages[0]);
    withoutIt();
    history->answer();
    EXPECT_EQ(Count("latest"), 1);
    EXPECT_EQ(Count("<b>Ann</b>"), 6);
}

TEST_F(ChatTest, AnAnswerForAnotherChatIsIgnored) {
    Write(5);
    ShowChatWith(ann);
    const auto late = history->answer;
    history->messages.clear();
    ShowChatWith(bo);
    late();
    history->answer();
    EXPECT_EQ(Text(), "");
    view->AppendMessage(*Message("<color=#FF0000>red</color>", 0));
    EXPECT_EQ(Count("<color=#FF0000>"), 0);  // markup in messages has no effect
}

TEST_F(ChatTest, ShowsProgressIfSendingTakesAWhile) {
    const auto isSpinning = [&] { return FindDescendant(*view, "Progress")->GetObject()->IsActive(); };
    ShowChatWith(ann);
    history->answer();
    const TaskSource<> quick, slow;
    view->ShowSending(quick.GetTask());
    view->ShowSending(slow.GetTask());
    quick.TrySetResult();
    EXPECT_FALSE(isSpinning());
    Frame(1, 1.1f);
    EXPECT_TRUE(isSpinning());
    slow.TrySetResult();
    EXPECT_FALSE(isSpinning());
}

TEST_F(ChatTest, KeepsUnfinishedMessages) {
    const Ref<TextInput> field = FindDescendant(*view, "Field")->GetComponent<TextInput>();
    ShowChatWith(ann);
    field->SetText("Shall we");
    view->Hide();  // also happens if a lost connection ends the menu
    ShowChatWith(ann);
    EXPECT_EQ(field->Text(), "Shall we");
    ShowChatWith(bo);
    EXPECT_EQ(field->Text(), "");
    ShowChatWith(ann);
    EXPECT_EQ(field->Text(), "Shall we");
}

class MessagesTabTest : public SocialServiceTest {
  protected:
    MessagesTabTest() {
        AddTemplate<Dialogs>("UI/Dialogs");
        tab = LoadTab<MessagesController>("Messages");
        tab->Init();
    }
    Ref<Transform> Find(const std::string& path) const { return FindDescendant(*tab, "Safe/" + path); }
    std::string Text(const std::string& path) const { return Find(path)->GetComponent<Label>()->Text(); }
    void ExpectText(const std::string& path, const std::string& part) {
        EXPECT_TRUE(RunUntil([&] { return Text(path).find(part) != std::string::npos; }))
            << part << " is missing in " << Text(path);
    }
    bool IsShown(const std::string& path) const { return Find(path)->GetObject()->IsActive(); }
    void Open() {
        tab->Open();
        ExpectText(Row + "Name", "Iris");
        Frame(2);
    }
    void Write(const std::string& text) {
        Find("Chat/Field")->GetComponent<TextInput>()->SetText(text);
        Tap(CenterOf(*Find("Chat/Send")));
    }

    const std::string Row = "Chats/List/Content/Row0/";
    const std::string Chat = "Chat/Messages/Text";
    Ref<MessagesController> tab;
};

TEST_F(MessagesTabTest, MessagesCanBeReadAndAnswered) {
    EXPECT_EQ(tab->BadgeCount(), 1);
    Open();
    EXPECT_EQ(Text(Row + "Text"), "Shall we play a round later?");
    EXPECT_EQ(Text(Row + "Badge/Label"), "1");
    EXPECT_TRUE(IsShown("NoChat"));
    TakePicture("Messages");

    Tap(CenterOf(*Find(Row + "Name")));
    EXPECT_EQ(tab->BadgeCount(), 0);
    EXPECT_FALSE(IsShown(Row + "Badge"));
    ExpectText(Chat, "Hey! Good to see you here.");
    Write("100 % yes");
    ExpectText(Chat, "100 % yes");
    EXPECT_EQ(Text("Chat/Field/Text/Line"), "");
    ExpectText(Row + "Text", "100 % yes");
    TakePicture("Answered");

    // Messages that arrive in the open chat count as read.
    const auto iris = Servers::AccountId(std::stoi(service->GetFriends().at(0)->Id()));
    store.Messages().Send(iris, std::stoi(service->GetLocalPlayer()->Id()), "Great");
    ExpectText(Chat, "Great");
    ExpectText(Row + "Text", "Great");
    EXPECT_TRUE(RunUntil(
        [&] { return store.Messages().UnreadCount(std::stoi(service->GetLocalPlayer()->Id())) == 0; }));
    EXPECT_FALSE(IsShown(Row + "Badge"));
}

TEST_F(MessagesTabTest, OpensAChatWithSomebodyNew) {
    tab->OpenChatWith(Skerrow::ParsePlayerRecord("0;10000000;Juno;;;"));
    ExpectText(Row + "Name", "Juno");
    EXPECT_TRUE(IsShown("Chat"));
    Write("Hello");
    ExpectText(Chat, "Hello");
    EXPECT_EQ(Text("Chats/List/Content/Row1/Name"), "Iris");
    tab->OpenChatWith(service->GetFriends().at(0));  // while the tab is already open
    ExpectText(Row + "Name", "Iris");
    ExpectText(Chat, "Hey!");
}

TEST_F(MessagesTabTest, MessagesCanBeAnsweredDuringASearchForAMatch) {
    Add<Image>("Search", {0, 0, 1920, 1080});  // over all tabs
    tab->OpenChatWith(service->GetFriends().at(0));
    ExpectText(Chat, "Hey!");
    Write("In a moment");
    ExpectText(Chat, "In a moment");
}

TEST_F(MessagesTabTest, NoDialogKeepsThePlayerFromReturningToTheMatch) {
    ServiceScreens::LeaveMatch = [](const std::string&) {};
    tab->Open();
    EXPECT_TRUE(OpenDialogs().empty()) << "a dialog is open while the list is loading";
    ExpectText(Row + "Name", "Iris");
    ServiceScreens::LeaveMatch = nullptr;
}

TEST_F(MessagesTabTest, AFloodOfMessagesDoesNotExhaustTheRequestLimit) {
    Open();
    for (int i = 0; i < 100; i++) {
        const auto writer = Skerrow::ParsePlayerRecord(Format("0;{0};Juno;;;", 10000000 + i % 2));
        service->ChatMessageReceived().Invoke(
            {std::make_shared<Brannic::ChatMessage>(Brannic::ChatMessage{.Sender = writer, .Text = "Hi"})});
    }
    const auto list = service->GetConversations();
    EXPECT_TRUE(RunUntil([&] { return list.IsCompleted(); }));
    EXPECT_FALSE(list.IsFaulted()) << "the flood has used up the player's requests";
    EXPECT_TRUE(OpenDialogs().empty());
}

TEST_F(MessagesTabTest, AListThatArrivesAfterTheMenuIsGoneIsIgnored) {
    tab->OpenChatWith(service->GetFriends().at(0));
    Frame();
    Destroy(tab->GetObject());
    const auto later = service->GetConversations();
    EXPECT_TRUE(RunUntil([&] { return later.IsCompleted(); }));
    Frame(3);
    EXPECT_TRUE(OpenDialogs().empty());
}

TEST_F(MessagesTabTest, AMessageThatCouldNotBeSentReturnsToTheTextField) {
    tab->OpenChatWith(service->GetFriends().at(0));
    ExpectText(Chat, "Hey!");
    const std::string friendId = service->GetFriends().at(0)->Id();
    Find("Chat/Field")->GetComponent<TextInput>()->SetText("one more");
    for (int i = 0; i < 30; i++) {  // far more than the service accepts at once
        static_cast<void>(service->SendChatMessage(friendId, "Hello"));
    }
    Find("Chat/Send")->GetComponent<Button>()->Clicked().Raise();  // too soon for the service
    ExpectText(
        Chat, "Error: " + *LocalizationTerms::Service::Notice(int(ServiceProtocol::Notice::TooManyRequests)));
    EXPECT_EQ(Text(Chat).find("one more"), std::string::npos);
    EXPECT_EQ(Find("Chat/Field")->GetComponent<TextInput>()->Text(), "one more");
    EXPECT_TRUE(OpenDialogs().empty()) << "the player was told twice";

    Skerrow::Timeouts.answer = std::chrono::milliseconds(50);
    service->Close();
    Write("Are you there?");
    ExpectText(Chat, "Error: " + *LocalizationTerms::Service::OperationFailed());
    EXPECT_EQ(Find("Chat/Field")->GetComponent<TextInput>()->Text(), "Are you there?");
    Journal::TakeErrors();
}

TEST_F(MessagesTabTest, AllUnsentMessagesReturnToTheTextFieldAfterADisconnect) {
    tab->OpenChatWith(service->GetFriends().at(0));
    ExpectText(Chat, "Hey!");
    const Ref<TextInput> field = Find("Chat/Field")->GetComponent<TextInput>();
    const auto send = [&] { Find("Chat/Send")->GetComponent<Button>()->Clicked().Raise(); };
    const auto loseConnection = [&] {
        service->Connect();  // which ends all pending requests
        Frame();
    };
    for (const char* const text : {"one", "two", "three", "four"}) {
        field->SetText(text);
        send();
    }
    field->SetText("and th");
    loseConnection();
    EXPECT_EQ(field->Text(), "one two three four and th");

    send();
    field->SetText("one two three fourth");
    loseConnection();
    EXPECT_EQ(field->Text(), "one two three four and th one two three fourth");

    send();
    field->SetText("and");
    tab->Close();
    loseConnection();
    EXPECT_EQ(OpenDialogs().size(), 1u) << "the player, who has left the chat, was not told";
    EXPECT_EQ(Journal::TakeErrors().size(), 6u);
}

/// A message that the service has not answered when the menu ends.
class UnansweredMessage : public MessagesTabTest {
  protected:
    UnansweredMessage() {
        tab->OpenChatWith(service->GetFriends().at(0));
        ExpectText(Chat, "Hey!");
        _busy.emplace(store);
        Find("Chat/Field")->GetComponent<TextInput>()->SetText("Join us!");
        Find("Chat/Send")->GetComponent<Button>()->Clicked().Raise();
        Destroy(tab->GetObject());
        Frame();
    }

    const std::string friendId = service->GetFriends().at(0)->Id();

  private:
    std::optional<Servers::Transaction> _busy;
};

TEST_F(UnansweredMessage, IsKeptInTheChatIfItFailsDuringAMatch) {
    service->Connect();
    Frame();
    EXPECT_EQ(ServiceScreens::Drafts[friendId], "Join us!");
    EXPECT_TRUE(OpenDialogs().empty()) << "a dialog locks the controls";
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(UnansweredMessage, IsNotShownToTheNextPlayerWhoSignsIn) {
    AccountCredential{"other", "password"}.Save();
    service->Connect();
    Frame();
    EXPECT_EQ(ServiceScreens::Drafts[friendId], "");
}

TEST_F(MessagesTabTest, AnInvitationStaysInTheChatUntilItIsDeclined) {
    const auto juno = Skerrow::ParsePlayerRecord("0;10000000;Juno;;;");
    Open();
    PartyInvites::Add(std::make_shared<Brannic::LobbyInvite>("lobby", juno, DateTime::Now()));
    ExpectText(Row + "Name", "Juno");
    EXPECT_EQ(Text(Row + "Text"), "Invited you to a lobby");
    EXPECT_EQ(Text(Row + "Badge/Label"), "1");
    Frame();
    Tap(CenterOf(*Find(Row + "Name")));
    EXPECT_EQ(Text("Chat/Invite/Name"), "Juno");
    Frame(5);
    TakePicture("Invited");
    Tap(CenterOf(*Find("Chat/Invite/Reject")));
    ExpectText(Row + "Name", "Iris");
    EXPECT_TRUE(IsShown("NoChat"));
    EXPECT_FALSE(IsShown("Chats/List/Content/Row1"));
}

TEST_F(MessagesTabTest, InvitationsFromStrangersDoNotBuryConversations) {
    const auto invite = [&](const Skerrow::UserRef& sender) {
        return PartyInvites::Add(std::make_shared<Brannic::LobbyInvite>("lobby", sender, DateTime::Now()));
    };
    const auto stranger = [](int number) {
        return Skerrow::ParsePlayerRecord(Format("1;{0};Stranger;;;", 20'000'000 + number));
    };
    invite(service->GetFriends().at(0));
    for (int i = 0; i < 30; i++) invite(stranger(i));
    EXPECT_EQ(PartyInvites::Pending().Count(), 11u);
    EXPECT_FALSE(invite(stranger(20)));  // the oldest one that was kept
    invite(stranger(30));
    EXPECT_FALSE(invite(stranger(20))) << "a renewed invitation was dropped in favour of older ones";
    PartyInvites::Forget("lobby");
}

TEST_F(MessagesTabTest, AnInvitationAnsweredInItsDialogDisappearsFromTheOpenChat) {
    Open();
    const auto juno = Skerrow::ParsePlayerRecord("0;10000000;Juno;;;");
    PartyInvites::Add(std::make_shared<Brannic::LobbyInvite>("lobby", juno, DateTime::Now()));
    ExpectText(Row + "Name", "Juno");
    Frame();
    Tap(CenterOf(*Find(Row + "Name")));
    EXPECT_FALSE(IsShown("NoChat"));
    PartyInvites::Forget("lobby");
    ExpectText(Row + "Name", "Iris");
    EXPECT_TRUE(IsShown("NoChat"));
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Messages
