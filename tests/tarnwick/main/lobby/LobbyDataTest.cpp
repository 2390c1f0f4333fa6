#include "tarnwick/main/lobby/LobbyData.h"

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

TEST_F(LobbyDataTest, ReadsWhatThePartyWantsToPlay) {
    SetData({});
    EXPECT_FALSE(LobbyData::HasOptions());
    EXPECT_THROW(LobbyData::GetOptions(), KeyNotFoundError);

    SetData({{"options", R"({"levels":["Harbor",null],"other":1,"mode":"Defuse"})"}});
    EXPECT_TRUE(LobbyData::HasOptions());
    EXPECT_EQ(LobbyData::GetOptions().GameMode, "Defuse");
    EXPECT_EQ(LobbyData::GetOptions().Levels, (std::vector<std::string>{"Harbor", ""}));

    for (const char* const malformed : {"", "[]", R"({"mode":"Defuse"})", R"({"levels":[]})",
                                        R"({"mode":1,"levels":[]})", R"({"mode":"Defuse","levels":[1]})"}) {
        SetData({{"options", malformed}});
        EXPECT_THROW(LobbyData::GetOptions(), Error) << malformed;
    }
}

TEST_F(LobbyDataTest, KnowsTheBadgeOfEachMember) {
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

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Lobby
