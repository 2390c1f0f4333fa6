#include "tarnwick/backend/client/services/UserEventQueue.h"

#include "protocol/backend/Analytics.pb.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/rpc/RpcException.h"

using namespace Vornhelm::Brannic;

namespace {

class UserEventQueueTest : public ClientFixture {
  protected:
    /// Returns the values of the events that the peer has received, with a vector for each call.
    std::vector<std::vector<int>> Batches() const {
        std::vector<std::vector<int>> batches;
        for (const auto& request : peer.Requests()) {
            if (request.method() != "event") continue;
            batches.emplace_back();
            for (const auto& event : ScriptedPeer::Argument<std::vector<Protobuf::UserEvent>>(request, 0)) {
                batches.back().push_back(event.value());
            }
        }
        return batches;
    }

    const std::shared_ptr<UserEventQueue> queue = UserEventQueue::Instance();
};

}  // namespace

TEST_F(UserEventQueueTest, SendsInOrderAndInBatches) {
    queue->Enqueue("too early", "", 99);
    EXPECT_EQ(queue->Count(), 0);
    SignIn();
    for (int i = 0; i < 50; ++i) queue->Enqueue("name", "detail", i);
    // Events that have left the queue may still be on their way.
    EXPECT_TRUE(Eventually([&] {
        size_t received = 0;
        for (const auto& batch : Batches()) received += batch.size();
        return received >= 50;
    }));
    EXPECT_EQ(queue->Count(), 0);
    int expected = 0;
    for (const auto& batch : Batches()) {
        EXPECT_LE(batch.size(), 21);
        for (const int value : batch) EXPECT_EQ(value, expected++);
    }
    EXPECT_EQ(expected, 50);
}

TEST_F(UserEventQueueTest, EventsWaitForTheNextSession) {
    // The connection breaks while the other services are still loading and an event is waiting.
    peer.On("getStats", [&](const auto&, auto&) {
        EXPECT_TRUE(Eventually([&] {
            queue->Enqueue("name", "detail", 1);
            return queue->Count() == 1;
        }));
        peer.Drop();
    });
    EXPECT_THROW(SignIn(), Vornhelm::RpcSupport::RpcConnectionException);
    EXPECT_EQ(queue->Count(), 1);
    peer.On("getStats", nullptr);
    EXPECT_TRUE(Eventually([&] { return !client->IsConnected(); }));
    client->ConnectAsync().Wait();
    EXPECT_TRUE(Eventually([&] { return Batches() == std::vector<std::vector<int>>{{1}}; }));
}
