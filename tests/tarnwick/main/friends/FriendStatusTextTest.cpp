#include "tarnwick/main/friends/FriendStatusText.h"

#include <gtest/gtest.h>

#include "engine/text/Localization.h"
#include "tarnwick/backend/client/models/BackendUser.h"

namespace Vornhelm::Tarnwick {
namespace {

TEST(FriendStatusTest, DescribesWhatAFriendIsDoing) {
    using namespace Brannic;
    Engine::Localization::SetLanguage("English");
    const auto describe = [](OnlineStatus status, std::shared_ptr<const PlayInGame> game,
                             RelationshipStatus relationship = RelationshipStatus::Friend) {
        BackendUser player{BackendPlayer()};
        player.SetRelationship(relationship);
        player.SetStatus(std::make_shared<PlayerStatus>(std::move(game), status));
        return FriendStatusText::Describe(player);
    };
    const auto inRoom = [](std::string name) {
        const auto room = std::make_shared<GameRoomRecord>(GameRoomRecord{"eu", std::move(name), "1"});
        return std::make_shared<PlayInGame>(PlayInGame{"", "", "", room});
    };
    EXPECT_EQ(describe(OnlineStatus::StateOffline, inRoom("Defuse-1")), "Offline");
    EXPECT_EQ(describe(OnlineStatus::StateAway, nullptr), "Away");
    EXPECT_EQ(describe(OnlineStatus::StateOnline, nullptr), "Online");
    EXPECT_EQ(describe(OnlineStatus::StateBusy, inRoom("ArmsRace-5f3")), "Playing (Arms Race)");
    EXPECT_EQ(describe(OnlineStatus::StateBusy, inRoom("5f3")), "Playing");
    EXPECT_EQ(describe(OnlineStatus::StateOnline, std::make_shared<PlayInGame>()), "In the menu");
    EXPECT_EQ(describe(OnlineStatus::StateOnline, std::make_shared<PlayInGame>(PlayInGame{"", "", "7", {}})),
              "In a lobby");
    EXPECT_EQ(FriendStatusText::Describe(BackendUser{BackendPlayer()}), "Offline");
    // The service does not report where strangers are.
    EXPECT_EQ(describe(OnlineStatus::StateOnline, std::make_shared<PlayInGame>(), RelationshipStatus::None),
              "Online");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
