#include <gtest/gtest.h>

#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/GameRpcHelper.h"
#include "tarnwick/game/state/NextLevelVoteProps.h"
#include "tarnwick/game/state/NextLevelVoteRpcHelper.h"
#include "tarnwick/game/state/RewardMessage.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::State {
namespace {

using Names = std::vector<std::string>;

/// The local player is the master of the room.
class RpcHelpersTest : public RoomTest {
  protected:
    template <class T>
    Ref<T> Make() {
        pool.RegisterPrefab<T>();
        RoomService::Client().SetObjectPool(&pool);
        EnterRoom("match");
        SceneObject::Create("Match")->AddComponent<View>()->StartRoutine(T::InstantiationRoutine({}));
        EXPECT_TRUE(RunUntil([] { return T::HasInstance(); }));
        LetIn(guest);
        EXPECT_TRUE(PlayUntil(guest, [&] { return guest.object.ViewId() != 0; }));
        return T::Instance();
    }
    NetworkObjectPool pool;
    Guest guest;
};

// The number of levels is limited, because each vote is looked up among them.
TEST_F(RpcHelpersTest, OnlyAsManyLevelsAsAreShownCanBeVotedFor) {
    EnterRoom("room");
    Realtime::Table candidates;
    NextLevelVoteProps::WriteCandidates(candidates, Names(1000, "Quarry"));
    RoomService::Client().SetRoomProperties(candidates);
    EXPECT_EQ(NextLevelVoteProps::ReadCandidates(RoomService::CurrentRoom()).size(), 5u);
}

TEST_F(RpcHelpersTest, VotesCountUntilTheMasterEndsTheVote) {
    const auto votes = Make<NextLevelVoteRpcHelper>();
    Realtime::Table candidates;
    NextLevelVoteProps::WriteCandidates(candidates, {"Harbor", "Quarry"});
    RoomService::Client().SetRoomProperties(candidates);
    EXPECT_EQ(NextLevelVoteProps::ReadCandidates(RoomService::CurrentRoom()), (Names{"Harbor", "Quarry"}));
    EXPECT_EQ(votes->Winners(), Names());

    Guest second, third;
    for (Guest* const other : {&second, &third}) {
        LetIn(*other);
        ASSERT_TRUE(PlayUntil(*other, [&] { return other->object.ViewId() != 0; }));
    }
    const auto vote = [&](Guest& voter, const std::string& level) {
        voter.client.Call(voter.object, "VoteNextLevelViaServer", {level}, true);
        ReceiveFrom(voter);
    };
    std::string events;
    votes->SetVoteReceived([&](const RoomPlayer& voter, const std::string& level) { events += level + " "; });
    votes->VoteForLevel("Quarry");
    votes->VoteForLevel("Harbor");  // a second vote
    ASSERT_TRUE(PlayUntil(guest, [&] { return votes->HasLocalVoteFor("Quarry"); }));
    vote(guest, "Moon");  // not a candidate
    vote(guest, "Harbor");
    EXPECT_EQ(events, "Quarry Harbor ");
    EXPECT_EQ(votes->Winners(), (Names{"Quarry", "Harbor"}));

    guest.client.Call(guest.object, "StopVotingViaServer", {});  // only the master may do this
    ReceiveFrom(guest);
    vote(second, "Quarry");
    EXPECT_EQ(votes->CountVotes("Quarry"), 2);
    votes->StopVoting();
    EXPECT_TRUE(votes->IsOpen());
    ASSERT_TRUE(PlayUntil(guest, [&] { return !votes->IsOpen(); }));
    vote(third, "Harbor");
    EXPECT_EQ(votes->Winners(), Names{"Quarry"}) << "a late vote has counted";
}

TEST_F(RpcHelpersTest, LatecomersCanVoteAndVotesRemainWhenPlayersLeave) {
    const auto votes = Make<NextLevelVoteRpcHelper>();
    const auto vote = [](Guest& voter) {
        voter.client.Call(voter.object, "VoteNextLevelViaServer", {"Harbor"}, true);
    };
    vote(guest);  // there is nothing to vote for yet
    Realtime::Table candidates;
    NextLevelVoteProps::WriteCandidates(candidates, {"Harbor", "Quarry"});
    ReceiveFrom(guest);
    RoomService::Client().SetRoomProperties(candidates);
    vote(guest);
    ASSERT_TRUE(PlayUntil(guest, [&] { return votes->CountVotes("Harbor") == 1; }));

    guest.client.LeaveRoom();
    ASSERT_TRUE(PlayUntil(guest, [] { return RoomService::Players().size() == 1; }));
    Guest again;
    LetIn(again);
    ASSERT_TRUE(PlayUntil(again, [&] { return again.object.ViewId() != 0; }));
    vote(again);
    votes->VoteForLevel("Quarry");
    EXPECT_TRUE(PlayUntil(
        again, [&] { return votes->CountVotes("Quarry") == 1 && votes->CountVotes("Harbor") == 2; }));
}

TEST_F(RpcHelpersTest, RewardsReachEverybodyAndCallbacksOnlyThePlayerWhoAsked) {
    const auto helper = Make<GameRpcHelper>();
    RewardMessage reward;
    reward.coins = 30;
    reward.kind = RewardMessage::Kind::GoodGame;
    std::string events;
    helper->SetRewardReceived([&](const RewardMessage& message, const RoomPlayer& player) {
        events += Format("{0}:{1} ", player->ActorNumber(), message.coins);
    });
    helper->SendReward(reward);
    EXPECT_EQ(events, "");
    ASSERT_TRUE(PlayUntil(guest, [&] { return !events.empty(); }));
    guest.client.Call(guest.object, "CallbackViaServer", {});
    guest.client.Call(guest.object, "OnRewardViaServer", {WriteMessage(reward)});
    ASSERT_TRUE(PlayUntil(guest, [&] { return events == "1:30 2:30 "; }));

    EXPECT_FALSE(helper->RequestCallback()) << "the guest's call has counted";
    ASSERT_TRUE(PlayUntil(guest, [&] { return helper->RequestCallback(); }));
    helper->ResetCallback();
    EXPECT_FALSE(helper->RequestCallback());

    constexpr double moment = 2;  // seconds that a busy machine may need
    RoomService::Client().SetRoomProperties({{"stateStart", RoomService::Client().ServerTime() - 12.25}});
    EXPECT_NEAR(GameRpcHelper::RemainingTime(30), 17.75, moment);
    EXPECT_EQ(GameRpcHelper::RemainingTime(10), 0);
    // A start time far in the future cannot prolong a state.
    RoomService::Client().SetRoomProperties({{"stateStart", RoomService::Client().ServerTime() + 3600}});
    EXPECT_EQ(GameRpcHelper::RemainingTime(600), 0);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game::State
