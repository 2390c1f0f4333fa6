#include "tarnwick/backend/client/services/MessagesService.h"

#include "protocol/backend/Chat.pb.h"
#include "tarnwick/backend/client/ClientFixture.h"

using namespace Vornhelm::Brannic;

namespace {

class MessagesServiceTest : public ClientFixture {
  protected:
    /// Conversations with the friends 1 (read) and 2 (two unread messages), and in a group.
    MessagesServiceTest() {
        AnswerLocalPlayer("me");
        peer.Returns("getUnreadChatUsersCount", 1);
        Protobuf::ChatUser group;
        group.mutable_group()->set_id("group");
        *group.mutable_group()->add_members() = MakePlayer("1").player();
        group.set_time(7);
        peer.Returns("getChatUsers", std::vector{Conversation("1", 5, 0), Conversation("2", 9, 2),
                                                 Conversation("2", 1, 0), group});
        peer.On("getPlayerFriendById", [](const auto& request, auto& response) {
            *response.mutable_result() =
                ScriptedPeer::Encode(MakePlayer(ScriptedPeer::Argument<std::string>(request, 0)));
        });
        Record(messages->MessageReceived, "Received");
        Record(messages->ConversationUpdated, "Updated");
        Record(messages->ConversationUserChanged, "User");
        Record(messages->UnreadCountChanged, "Unread");
        Record(messages->ConversationAdded, "Added");
        SignIn();
    }

    static Protobuf::ChatUser Conversation(const std::string& id, int time, int unread) {
        Protobuf::ChatUser conversation;
        *conversation.mutable_player() = MakePlayer(id);
        conversation.set_time(time);
        conversation.set_unreadcount(unread);
        return conversation;
    }
    static Protobuf::ChatMessage Message(const std::string& sender, const std::string& text) {
        Protobuf::ChatMessage message;
        message.set_senderid(sender);
        message.set_text(text);
        message.set_time(20);
        return message;
    }
    void Receive(const std::string& sender) {
        peer.Push("MessagesRemoteEventListener", "onMsgFromFriend", Message(sender, "hello"));
    }

    const std::shared_ptr<MessagesService> messages = MessagesService::Instance();
};

}  // namespace

TEST_F(MessagesServiceTest, TheLatestConversationComesFirst) {
    std::vector<std::string> keys;
    for (const auto& conversation : messages->GetConversations()) keys.push_back(conversation->Key());
    EXPECT_EQ(keys, (std::vector<std::string>{"2", "group", "1"}));
    EXPECT_EQ(messages->UnreadCount(), 1);
    EXPECT_EQ(messages->GetConversation("2")->UnreadCount(), 2);
    EXPECT_EQ(messages->GetConversation("3"), nullptr);
    ExpectRaised("");
}

TEST_F(MessagesServiceTest, CountsConversationsWithUnreadMessages) {
    Receive("1");
    ExpectRaised("Unread Updated Received");
    Receive("2");
    ExpectRaised("Updated Received");
    Receive("3");
    ExpectRaised("Unread Added Received");
    EXPECT_EQ(messages->UnreadCount(), 3);
    EXPECT_EQ(messages->GetConversation("2")->UnreadCount(), 3);
    EXPECT_EQ(messages->GetConversation("3")->LastMessage(), "hello");

    messages->ReadFriendMessages("2").Wait();
    ExpectRaised("Unread Updated");
    messages->ReadFriendMessages("2").Wait();
    ExpectRaised("Updated");
    messages->ReadFriendMessages("nobody").Wait();
    ExpectRaised("");
    EXPECT_EQ(messages->UnreadCount(), 2);
}

TEST_F(MessagesServiceTest, SentMessagesAreTheLatest) {
    const auto sent = messages->SendFriendMessage("4", "hi").GetResult();
    ExpectRaised("Added");
    EXPECT_EQ(sent->Sender, nullptr);
    EXPECT_EQ(messages->GetConversations().front()->Key(), "4");
    EXPECT_EQ(messages->GetConversation("4")->UnreadCount(), 0);
    messages->SendFriendMessage("4", "again").Wait();
    ExpectRaised("Updated");
    EXPECT_EQ(messages->GetConversation("4")->LastMessage(), "again");
    messages->DeleteFriendMessages("4").Wait();
    EXPECT_EQ(messages->GetConversation("4"), nullptr);
}

TEST_F(MessagesServiceTest, MessagesHaveTheirSenders) {
    peer.Returns("getFriendMsgs", std::vector{Message("1", "a"), Message("me", "b")});
    const auto read = messages->GetFriendMessages("1", 0, 10).GetResult();
    ASSERT_EQ(read.size(), 2);
    EXPECT_EQ(read[0]->Sender, messages->GetConversation("1")->User());
    EXPECT_EQ(read[1]->Sender, nullptr);
}

TEST_F(MessagesServiceTest, TheOtherUserFollowsTheServersEvents) {
    const auto user = messages->GetConversation("1")->User();
    for (const char* id : {"nobody", "group", "1"}) {
        peer.Push("FriendsRemoteEventListener", "onFriendNameChanged", std::string(id), std::string("Bea"));
        peer.Push("FriendsRemoteEventListener", "onFriendAdded", MakePlayer(id, Protobuf::Friend));
    }
    ExpectRaised("User User");
    EXPECT_EQ(user->Name(), "Bea");
    EXPECT_EQ(user->Relationship(), RelationshipStatus::Friend);
}
