#include "tarnwick/backend/client/services/LobbyClient.h"

#include "protocol/backend/Lobbies.pb.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/core/ErrorCodes.h"

using namespace Vornhelm::Brannic;

namespace {

class LobbyClientTest : public ClientFixture {
  protected:
    /// The lobby "lobby" belongs to player 1, and "mine" to the local player. Both players are members of
    /// each, and player 3 is invited.
    LobbyClientTest() {
        AnswerLocalPlayer("me");
        peer.Returns("joinLobby", MakeLobby("lobby", "1"));
        peer.Returns("createLobby", MakeLobby("mine", "me"));
        peer.Returns("getInvitesToLobby", std::vector{MakeInvite("lobby", "1"), MakeInvite("lobby", "2"),
                                                      MakeInvite("other", "2")});
        Record(lobbies->MemberJoined, "Joined");
        Record(lobbies->PlayerInvited, "Invited");
        Record(lobbies->MemberLeft, "MemberLeft");
        Record(lobbies->MemberKicked, "Kicked");
        Record(lobbies->InviteRefused, "Refused");
        Record(lobbies->InviteRevoked, "Revoked");
        Record(lobbies->LobbyEntered, "Entered");
        Record(lobbies->LobbyLeft, "Left");
        Record(lobbies->PendingInvitesChanged, "Pending");
        Record(lobbies->SentInvitesChanged, "Sent");
        Record(lobbies->InviteReceived, "Invite");
        SignIn();
    }

    static Protobuf::Lobby MakeLobby(const std::string& id, const std::string& owner) {
        Protobuf::Lobby lobby;
        lobby.set_id(id);
        lobby.set_ownerid(owner);
        *lobby.add_members() = MakePlayer("1");
        *lobby.add_members() = MakePlayer("me");
        *lobby.add_invited() = MakePlayer("3");
        (*lobby.mutable_data())["b"] = "x";
        (*lobby.mutable_data())["c"] = "y";
        return lobby;
    }
    static Protobuf::LobbyInvite MakeInvite(const std::string& lobby, const std::string& sender) {
        Protobuf::LobbyInvite invite;
        invite.set_lobbyid(lobby);
        *invite.mutable_sender() = MakePlayer(sender);
        return invite;
    }
    template <class... Arguments>
    void Push(const std::string& event, const Arguments&... arguments) {
        peer.Push("MatchmakingRemoteEventListener", event, arguments...);
    }
    bool WasCalled(const std::string& method) const {
        for (const auto& request : peer.Requests()) {
            if (request.method() == method) return true;
        }
        return false;
    }

    const std::shared_ptr<LobbyClient> lobbies = LobbyClient::Instance();
    const std::string me = "me", one = "1", two = "2", three = "3";
};

}  // namespace

TEST_F(LobbyClientTest, EntersAndLeavesOneLobbyAtATime) {
    EXPECT_THROW(lobbies->CurrentLobby(), NotInLobbyException);
    EXPECT_EQ(lobbies->PendingInvites().size(), 3);
    peer.Fails("joinLobby", 5001);
    EXPECT_THROW(lobbies->JoinLobby("lobby").Wait(), ErrorCode5001Exception);
    peer.Returns("joinLobby", MakeLobby("lobby", "a stranger"));
    EXPECT_THROW(lobbies->JoinLobby("lobby").Wait(), Engine::InvalidOperationError);
    EXPECT_FALSE(lobbies->IsInLobby());
    ExpectRaised("");

    peer.Returns("joinLobby", MakeLobby("lobby", "1"));
    EXPECT_EQ(lobbies->JoinLobby("lobby").GetResult(), lobbies->CurrentLobby());
    ExpectRaised("Pending Entered");
    EXPECT_EQ(lobbies->PendingInvites().size(), 1);
    EXPECT_THROW(lobbies->JoinLobby("other").Wait(), AlreadyInLobbyException);
    EXPECT_THROW(lobbies->CreateLobby("", LobbyType::Public, 5).Wait(), AlreadyInLobbyException);
    EXPECT_FALSE(WasCalled("createLobby"));
    lobbies->LeaveLobby().Wait();
    EXPECT_FALSE(lobbies->IsInLobby());
    ExpectRaised("Left");
}

TEST_F(LobbyClientTest, OnlyTheOwnerCanKickMembersAndRenameTheLobby) {
    lobbies->JoinLobby("lobby").Wait();
    lobbies->KickPlayer("1").Wait();
    lobbies->SetLobbyName("name").Wait();
    lobbies->RevokeInvite("3").Wait();
    lobbies->RefuseInvite("unknown").Wait();
    EXPECT_FALSE(WasCalled("kickPlayerFromLobby") || WasCalled("setLobbyName") ||
                 WasCalled("revokePlayerInvitationToLobby") || WasCalled("refuseInvitationToLobby"));
    lobbies->LeaveLobby().Wait();
    lobbies->CreateLobby("mine", LobbyType::Public, 5).Wait();
    EXPECT_TRUE(lobbies->IsLobbyOwner());
    lobbies->KickPlayer("1").Wait();
    lobbies->RevokeInvite("3").Wait();
    EXPECT_TRUE(WasCalled("kickPlayerFromLobby") && WasCalled("revokePlayerInvitationToLobby"));
}

TEST_F(LobbyClientTest, FollowsTheMembers) {
    const auto lobby = lobbies->JoinLobby("lobby").GetResult();
    ExpectRaised("Pending Entered");
    Push("onNewPlayerInvitedToLobby", me, MakePlayer("2"));
    Push("onNewPlayerInvitedToLobby", me, MakePlayer("2"));
    ExpectRaised("Sent Invited Invited");
    EXPECT_EQ(lobbies->SentInvites().front()->Sender->Id(), "2");
    Push("onNewPlayerJoinedLobby", MakePlayer("2"));
    ExpectRaised("Sent Joined");
    EXPECT_EQ(lobby->Members().size(), 3);
    EXPECT_EQ(lobby->Invited().size(), 1);

    Push("onLobbyOwnerChanged", std::string("nobody"));  // only logged
    Push("onLobbyOwnerChanged", me);
    Push("onRefuseInviteToLobby", one, three);
    ExpectRaised("Sent Refused");
    EXPECT_TRUE(lobbies->IsLobbyOwner());
    Push("onPlayerLeftLobby", two);
    ExpectRaised("MemberLeft");
    Push("onPlayerKickedFromLobby", one, me);
    ExpectRaised("Kicked");
    EXPECT_FALSE(lobbies->IsInLobby());
}

TEST_F(LobbyClientTest, FollowsInvitationsToOtherLobbies) {
    Push("onReceivedInviteToLobby", MakePlayer("5"), std::string("other"));
    ExpectRaised("Pending Invite");
    EXPECT_EQ(lobbies->PendingInvites().size(), 3);
    EXPECT_EQ(lobbies->PendingInvites().back()->Sender->Id(), "5");
    Push("onRevokeInviteToLobby", std::string("5"), me);
    ExpectRaised("Pending");
    lobbies->RefuseInvite("lobby").Wait();
    ExpectRaised("Pending");
    EXPECT_TRUE(lobbies->PendingInvites().empty());
}

TEST_F(LobbyClientTest, FollowsTheSettings) {
    const auto lobby = lobbies->JoinLobby("lobby").GetResult();
    Guarded<BackendLobby::DataMap> told;
    lobbies->DataChanged.Add([&](const LobbyDataEventArgs& arguments) { told.Set(arguments.Data); });
    Protobuf::PropertyMap changes;
    (*changes.mutable_entries())["a"] = "1";
    (*changes.mutable_entries())["b"] = "";
    Protobuf::RoomGame room;
    room.set_roomname("room");
    Push("onLobbyDataChanged", changes);
    Push("onLobbyNameChanged", std::string("name"));
    Push("onLobbyTypeChanged", Protobuf::INVISIBLE);
    Push("onLobbyJoinableChanged", true);
    Push("onLobbyRoomGameChanged", room);
    Push("onLobbyMaxMembersChanged", std::uint8_t(255));
    EXPECT_TRUE(Eventually([&] { return lobby->MaxMembers() == 255; }));
    EXPECT_EQ(lobby->Data(), (BackendLobby::DataMap{{"a", "1"}, {"c", "y"}}));
    EXPECT_EQ(told.Get(), (BackendLobby::DataMap{{"a", "1"}, {"b", ""}}));
    EXPECT_EQ(lobby->Name(), "name");
    EXPECT_EQ(lobby->Type(), LobbyType::Invisible);
    EXPECT_TRUE(lobby->Joinable());
    EXPECT_EQ(lobby->GameRoom()->RoomName, "room");

    // What no longer exists arrives as null.
    Push("onLobbyRoomGameChanged", std::optional<Protobuf::RoomGame>());
    Push("onLobbyNameChanged", std::optional<std::string>());
    EXPECT_TRUE(Eventually([&] { return lobby->Name().empty(); }));
    EXPECT_EQ(lobby->GameRoom(), nullptr);
}

TEST_F(LobbyClientTest, ALostConnectionEndsTheLobby) {
    lobbies->JoinLobby("lobby").Wait();
    // The connection is lost while the event thread waits for the lock that LeaveLobby holds.
    peer.Ignores("leaveLobby");
    const auto leaving = lobbies->LeaveLobby();
    EXPECT_TRUE(Eventually([&] { return WasCalled("leaveLobby"); }));
    Push("onPlayerLeftLobby", one);
    peer.Drop();
    EXPECT_TRUE(Eventually([&] { return !client->IsConnected() && !lobbies->IsInLobby(); }));
    EXPECT_TRUE(Eventually([&] { return leaving.IsFaulted(); }));
    client->ConnectAsync().Wait();
    EXPECT_FALSE(lobbies->IsInLobby());
    EXPECT_EQ(lobbies->PendingInvites().size(), 3);
}

TEST_F(LobbyClientTest, ALobbyEnteredWhileTheConnectionIsLostIsNotKept) {
    std::atomic<bool> isLost = false;
    client->ConnectionFailed.Add([&] { isLost = true; });
    lobbies->PendingInvitesChanged.Add([&] {
        // The server has answered, and the lobby is about to be stored.
        peer.Drop();
        for (int i = 0; i < 50 && !isLost; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    });
    lobbies->JoinLobby("lobby").Wait();
    EXPECT_TRUE(Eventually([&] { return isLost.load(); }));
    EXPECT_FALSE(lobbies->IsInLobby());
}
