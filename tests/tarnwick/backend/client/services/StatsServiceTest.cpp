#include "tarnwick/backend/client/services/StatsService.h"

#include "protocol/backend/Statistics.pb.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/core/ErrorCodes.h"

using namespace Vornhelm::Brannic;

namespace {

class StatsServiceTest : public ClientFixture {
  protected:
    StatsServiceTest() {
        Answer({MakeStat("kills", Protobuf::INT, 5), MakeStat("accuracy", Protobuf::FLOAT, 2),
                MakeStat("rate", Protobuf::AVGRATE, 2), MakeStat("latest", Protobuf::AVGRATE, 2, 0)});
        SignIn();
    }

    static Protobuf::Stat MakeStat(const std::string& name, Protobuf::StatType type, int value,
                                   float window = 10) {
        Protobuf::Stat stat;
        stat.set_name(name);
        stat.set_stattype(type);
        stat.set_intvalue(value);
        stat.set_floatvalue(float(value));
        stat.set_window(window);
        return stat;
    }
    void Answer(const std::vector<Protobuf::Stat>& values) {
        Protobuf::PlayerStats answer;
        answer.mutable_stats()->Add(values.begin(), values.end());
        peer.Returns("getStats", answer);
    }
    /// Returns the changes that the peer was last asked to store: "kills=7 ".
    std::string Stored() const {
        std::string text;
        using Updates = std::vector<Protobuf::StatUpdate>;
        for (const auto& update : ScriptedPeer::Argument<Updates>(peer.Request("storeStats"), 0)) {
            text += update.name() + "=" + std::to_string(update.intdata()) + " ";
        }
        return text;
    }

    const std::shared_ptr<StatsService> stats = StatsService::Instance();
};

}  // namespace

TEST_F(StatsServiceTest, EachKindHasItsOperations) {
    stats->UpdateAvgRateStat("rate", 4, 5);
    EXPECT_EQ(stats->GetFloat("rate"), 3);
    stats->UpdateAvgRateStat("latest", 4, 5);
    EXPECT_EQ(stats->GetFloat("latest"), 4);
    stats->SetFloat("accuracy", 0.5f);
    EXPECT_EQ(stats->GetFloat("accuracy"), 0.5f);
    stats->StoreStatsAsync().Wait();
    EXPECT_THROW(stats->SetInt("accuracy", 1), StatsStoreException);
    EXPECT_THROW(stats->SetFloat("rate", 1), StatsStoreException);
    EXPECT_THROW(stats->GetInt("unknown"), StatsStoreException);
    EXPECT_FALSE(stats->HasPendingChanges());
}

TEST_F(StatsServiceTest, ChangesWaitUntilTheyAreStored) {
    stats->IncrementStat("kills");
    stats->IncrementStat("kills");
    peer.Fails("storeStats", 500);
    EXPECT_THROW(stats->StoreStatsAsync().Wait(), Vornhelm::RpcSupport::RpcException);
    EXPECT_TRUE(stats->HasPendingChanges());

    const auto store = stats->Store();
    client->LogoutAsync().Wait();
    SignIn();
    EXPECT_EQ(stats->Store(), store);
    EXPECT_EQ(stats->GetInt("kills"), 7);

    // A change that is made while another is being stored waits for the next time.
    peer.On("storeStats", [&](const auto&, auto& response) {
        stats->SetInt("kills", 8);
        response.mutable_result();
    });
    stats->StoreStatsAsync().Wait();
    EXPECT_EQ(Stored(), "kills=7 ");
    peer.Returns("storeStats", 0);
    stats->StoreStatsAsync().Wait();
    EXPECT_EQ(Stored(), "kills=8 ");
    EXPECT_FALSE(stats->HasPendingChanges());
}

TEST_F(StatsServiceTest, AMissingStatisticDoesNotPreventTheNextSession) {
    stats->SetInt("kills", 9);
    Answer({MakeStat("accuracy", Protobuf::FLOAT, 1)});
    client->LogoutAsync().Wait();
    SignIn();
    EXPECT_EQ(stats->StatCount(), 1);
    EXPECT_FALSE(stats->HasPendingChanges());
}

TEST_F(StatsServiceTest, ChangesStayWithTheirPlayer) {
    stats->SetInt("kills", 9);
    AnswerLocalPlayer("another");
    client->LogoutAsync().Wait();
    SignIn();
    EXPECT_EQ(stats->GetInt("kills"), 5);
    EXPECT_FALSE(stats->HasPendingChanges());
}
