#include "tarnwick/game/ChatManager.h"

#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomFixture.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Game;
using Vornhelm::Tarnwick::Player::PlayerPropertyKeys;

namespace {

constexpr uint8_t Ct = uint8_t(Team::Ct), Tr = uint8_t(Team::Tr);

/// The local player is a guard. The senders are not in the room, which the chat does not check.
class Chat : public RoomTest {
  protected:
    void SetUp() override {
        RoomTest::SetUp();
        EnterRoom("room");
        Local()->Properties()->Put(PlayerProps::TeamKey, Ct);
        chat = SceneObject::CreateWith<ChatManager>("Chat");
    }
    static const RoomPlayer& Local() { return RoomService::Client().LocalPlayer(); }
    static RoomPlayer MakePlayer(uint8_t team, int health) {
        return std::make_shared<Realtime::Player>(
            7, false,
            Realtime::MakeTable({{PlayerProps::TeamKey, team}, {PlayerPropertyKeys::HealthKey, health}}));
    }
    /// Whether the local player sees the player's messages: first those to everybody, then those to the team.
    std::pair<bool, bool> Hears(const RoomPlayer& player) {
        const size_t forAll = chat->AllMessages().size(), forTeam = chat->TeamMessages().size();
        Realtime::MessageInfo info;
        info.sender = player;
        chat->OnAllMessage("hello", info);
        chat->OnTeamMessage("hello", info);
        return {chat->AllMessages().size() > forAll, chat->TeamMessages().size() > forTeam};
    }

    Ref<ChatManager> chat;
};

}  // namespace

TEST_F(Chat, LivingPlayersSeeNoMessagesFromTheDeadOrToTheOtherTeam) {
    using Heard = std::pair<bool, bool>;
    Local()->Properties()->Put(PlayerPropertyKeys::HealthKey, 100);
    EXPECT_EQ(Hears(MakePlayer(Ct, 100)), Heard(true, true));
    EXPECT_EQ(Hears(MakePlayer(Tr, 100)), Heard(true, false));
    EXPECT_EQ(Hears(MakePlayer(Ct, 0)), Heard(false, false));
    EXPECT_EQ(Hears(nullptr), Heard(false, false)) << "a message from a player who has left is shown";

    Local()->Properties()->Put(PlayerPropertyKeys::HealthKey, 0);
    EXPECT_EQ(Hears(MakePlayer(Ct, 0)), Heard(true, true));
    EXPECT_EQ(Hears(MakePlayer(Tr, 0)), Heard(true, false));
}

TEST_F(Chat, MutingEndsWhenThePlayerLeaves) {
    const RoomPlayer player = MakePlayer(Ct, 100);
    chat->Mute(player);
    EXPECT_FALSE(Hears(player).first);
    chat->OnPlayerLeft(player);
    EXPECT_TRUE(Hears(player).first);
}

TEST_F(Chat, KeepsThirtyMessagesAndDropsTeamMessagesOnATeamChange) {
    const RoomPlayer player = MakePlayer(Ct, 100);
    for (int i = 0; i < 40; i++) Hears(player);
    EXPECT_EQ(chat->AllMessages().size(), 30u);
    PlayerProps::SetTeam(Local(), Team::Tr);
    EXPECT_TRUE(RunUntil([&] { return chat->TeamMessages().empty(); }));
    EXPECT_EQ(chat->AllMessages().size(), 30u);
}
