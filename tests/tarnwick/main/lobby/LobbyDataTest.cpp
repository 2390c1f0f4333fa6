#include "tarnwick/main/lobby/LobbyData.h"

#include "protocol/backend/Lobbies.pb.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/services/LobbyClient.h"
#include "tarnwick/main/SocialFixture.h"

namespace Vornhelm::Tarnwick::Main::Lobby {
namespace {

class LobbyDataTest : public SocialTest {
  protected:
    void SetData(JsonMap data) {
        namespace Key = ServiceProtocol::Lobby;
        service->Profile().Data().Set(ServiceProtocol::Profile::Lobby,
                                      JsonMap{{Key::Type, 2},
                                              {Key::Owner, "p1"},
                                              {Key::Flag, 1},
                                              {Key::Members, JsonList{"1;p1;Me;;;"}},
                                              {Key::Invited, JsonList{}},
                                              {Key::Data, std::move(data)}});
    }
};

TEST_F(LobbyDataTest, ReadsThePartysOptions) {
    SetData({});
    EXPECT_FALSE(LobbyData::HasOptions());
    EXPECT_THROW(LobbyData::GetOptions(), KeyNotFoundError);

    SetData({{"options", R"({"levels":["Harbor",null],"other":1,"mode":"Deathmatch"})"}});
    EXPECT_TRUE(LobbyData::HasOptions());
    EXPECT_EQ(LobbyData::GetOptions().GameMode, "Deathmatch");
    EXPECT_EQ(LobbyData::GetOptions().Levels, (std::vector<std::string>{"Harbor", ""}));

    SetData({{"options", R"({"levels":[],"mode":"../Defuse"})"}});
    EXPECT_EQ(LobbyData::GetOptions().GameMode, "Defuse") << "a mode that nobody can start was kept";

    for (const char* const malformed : {"", "[]", R"({"mode":"Defuse"})", R"({"levels":[]})",
                                        R"({"mode":1,"levels":[]})", R"({"mode":"Defuse","levels":[1]})"}) {
        SetData({{"options", malformed}});
        EXPECT_THROW(LobbyData::GetOptions(), Error) << malformed;
    }
}

TEST_F(LobbyDataTest, ReadsTheBadgeOfEachMember) {
    SetData({{"badgep1", "102"}, {"badgep2", "0"}, {"badgep3", "gold"}});
    const auto lobby = service->GetLobby();
    EXPECT_EQ(LobbyData::GetBadgeId(*lobby, "p1"), InventoryItemId::MedalAssistanceGold);
    EXPECT_EQ(LobbyData::GetBadgeId(*lobby, "p2"), InventoryItemId::None);
    EXPECT_THROW(LobbyData::GetBadgeId(*lobby, "p3"), InvalidCastError);
    EXPECT_EQ(LobbyData::GetBadgeId(*lobby, "p4"), InventoryItemId::None);

    const Brannic::LobbyDataEventArgs change{{{LobbyData::BadgeKey("p2"), "102"}}};
    EXPECT_TRUE(LobbyData::HasBadgeChange(change));
    EXPECT_FALSE(LobbyData::HasOptionsChange(change));
}

class LobbyDataClientTest : public ClientFixture {
  protected:
    /// Returns the data of the last write.
    Brannic::BackendLobby::DataMap Written() const {
        const auto map =
            ScriptedPeer::Argument<Brannic::Protobuf::PropertyMap>(peer.Request("setLobbyData"), 0);
        return {map.entries().begin(), map.entries().end()};
    }
};

TEST_F(LobbyDataClientTest, FindsInvitationsAndWritesOptionsAndBadges) {
    AnswerLocalPlayer("me");
    std::vector<Brannic::Protobuf::LobbyInvite> invites(3);
    for (int i = 0; i < 3; i++) {
        invites[size_t(i)].set_lobbyid("lobby" + std::to_string(i));
        *invites[size_t(i)].mutable_sender() = MakePlayer(i == 0 ? "1" : "2");
    }
    peer.Returns("getInvitesToLobby", invites);
    SignIn();
    const auto lobbies = Brannic::LobbyClient::Instance();
    EXPECT_EQ(LobbyData::FindInviteFrom(*lobbies, "2")->LobbyId, "lobby1");
    EXPECT_EQ(LobbyData::FindInviteFrom(*lobbies, "3"), nullptr);

    LobbyData::SetOptions(*lobbies, {.GameMode = "Defuse", .Levels = {"Harbor"}}).Wait();
    EXPECT_EQ(Written(),
              (Brannic::BackendLobby::DataMap{{"options", R"({"mode":"Defuse","levels":["Harbor"]})"}}));
    LobbyData::SetBadgeId(*lobbies, InventoryItemId::MedalAssistanceGold).Wait();
    EXPECT_EQ(Written(), (Brannic::BackendLobby::DataMap{{"badgeme", "102"}}));
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Lobby
