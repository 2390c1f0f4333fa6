#include "tarnwick/backend/client/services/FriendsClient.h"

#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/core/ErrorCodes.h"

using namespace Vornhelm::Brannic;

namespace {

constexpr const char* Listener = "FriendsRemoteEventListener";

class FriendsClientTest : public ClientFixture {
  protected:
    /// Players 1 and 2 are friends; 3 and 4 have sent friend requests.
    FriendsClientTest() {
        peer.On("getPlayerFriends", [](const auto& request, auto& response) {
            using Statuses = std::vector<Protobuf::RelationshipStatus>;
            EXPECT_EQ(ScriptedPeer::Argument<Statuses>(request, 0), Statuses{Protobuf::Friend});
            *response.mutable_result() = ScriptedPeer::Encode(
                std::vector{MakePlayer("1", Protobuf::Friend), MakePlayer("2", Protobuf::Friend)});
        });
        peer.Returns("getPlayerFriendsIds", std::vector<std::string>{"3", "4", "3"});
        for (const char* method : {"acceptFriendRequest", "sendFriendRequest"}) {
            peer.Returns(method, Protobuf::Friend);
        }
        for (const char* method : {"blockFriend", "removeFriend", "ignoreFriendRequest"}) {
            peer.Returns(method, Protobuf::Blocked);
        }
        Record(friends->FriendNameChanged, "Name");
        Record(friends->FriendStatusChanged, "Status");
        Record(friends->FriendAvatarChanged, "Avatar");
        Record(friends->FriendChanged, "Changed");
        Record(friends->FriendAdded, "Added");
        Record(friends->FriendRemoved, "Removed");
        Record(friends->FriendRequestReceived, "Request");
        Record(friends->FriendRequestRevoked, "Revoked");
        Record(friends->FriendRequestCountChanged, "Count");
    }

    static std::shared_ptr<BackendUser> MakeUser(const std::string& id) {
        return std::make_shared<BackendUser>(BackendPlayer(id, "", "", "", nullptr));
    }

    const std::shared_ptr<FriendsClient> friends = FriendsClient::Instance();
};

}  // namespace

TEST_F(FriendsClientTest, LoadsFriendsAndRequestsWithoutAnyEvent) {
    EXPECT_THROW(friends->GetFriendRequestCount(), Engine::InvalidOperationError);
    SignIn();
    EXPECT_EQ(friends->GetFriends().size(), 2);
    EXPECT_EQ(friends->GetCachedFriend("2")->Name(), "Player 2");
    EXPECT_EQ(friends->GetCachedFriend("3"), nullptr);
    EXPECT_EQ(friends->GetFriendRequestCount(), 2);
    ExpectRaised("");
}

TEST_F(FriendsClientTest, StoresTheRelationshipThatTheServerReturns) {
    SignIn();
    const auto user = MakeUser("3");
    friends->AcceptFriendRequest(user).Wait();
    EXPECT_EQ(user->Relationship(), RelationshipStatus::Friend);
    EXPECT_EQ(friends->GetCachedFriend("3"), user);
    ExpectRaised("Added Count");
    friends->AcceptFriendRequest(user).Wait();  // already known
    ExpectRaised("");

    friends->BlockFriend(user).Wait();
    EXPECT_EQ(user->Relationship(), RelationshipStatus::Blocked);
    EXPECT_EQ(friends->GetCachedFriend("3"), nullptr);
    friends->BlockFriend(MakeUser("4")).Wait();
    ExpectRaised("Removed Count");
    EXPECT_EQ(friends->GetFriendRequestCount(), 0);

    peer.Fails("removeFriend", 2201);
    const auto present = friends->GetCachedFriend("1");
    EXPECT_THROW(friends->RemoveFriend(present).Wait(), ErrorCode2201Exception);
    EXPECT_EQ(present->Relationship(), RelationshipStatus::Friend);
    EXPECT_EQ(friends->GetCachedFriend("1"), present);
    peer.Returns("removeFriend", Protobuf::RelationshipStatus(6));  // unknown to this client
    EXPECT_THROW(friends->RemoveFriend(present).Wait(), Engine::KeyNotFoundError);
    EXPECT_EQ(friends->GetCachedFriend("1"), present);
    EXPECT_THROW((void)friends->RemoveFriend(nullptr), Engine::ArgumentNullError);
    ExpectRaised("");
}

TEST_F(FriendsClientTest, FollowsTheServersEvents) {
    SignIn();
    peer.Push(Listener, "onNewFriendshipRequest", MakePlayer("5"));
    peer.Push(Listener, "onNewFriendshipRequest", MakePlayer("5"));
    ExpectRaised("Count Request Request");
    peer.Push(Listener, "onRevokeFriendshipRequest", std::string("5"));
    peer.Push(Listener, "onRevokeFriendshipRequest", std::string("5"));
    ExpectRaised("Revoked Count Revoked");

    const auto known = friends->GetCachedFriend("1");
    peer.Push(Listener, "onFriendAdded", MakePlayer("1"));
    peer.Push(Listener, "onFriendRemoved", std::string("nobody"));  // only logged
    peer.Push(Listener, "onFriendRemoved", std::string("2"));
    ExpectRaised("Added Removed");
    EXPECT_EQ(friends->GetCachedFriend("1"), known);

    Protobuf::PlayerStatus away;
    away.set_onlinestatus(Protobuf::StateAway);
    for (const char* id : {"nobody", "1"}) {
        peer.Push(Listener, "onFriendNameChanged", std::string(id), std::string("Bea"));
        peer.Push(Listener, "onFriendAvatarChanged", std::string(id), std::string());
        peer.Push(Listener, "onPlayerStatusChanged", std::string(id), away);
    }
    ExpectRaised("Name Changed Avatar Changed Status Changed");
    EXPECT_EQ(known->Name(), "Bea");
    EXPECT_EQ(known->GetOnlineStatus(), OnlineStatus::StateAway);
}
