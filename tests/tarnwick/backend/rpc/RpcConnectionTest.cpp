#include "tarnwick/backend/rpc/RpcConnection.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>

#include "tarnwick/backend/ScriptedPeer.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"
#include "tarnwick/backend/rpc/RpcLog.h"

using namespace Vornhelm::RpcSupport;
using namespace std::chrono_literals;

namespace {

class TestService : public RpcServiceProxy {
  public:
    explicit TestService(std::shared_ptr<RpcConnection> connection)
        : RpcServiceProxy(std::move(connection), "TestService") {}

    std::int32_t Add(std::int32_t a, std::int32_t b, const CancellationToken& token = {}) {
        return Invoke<std::int32_t>("add", token, a, b);
    }
    void Touch() { Invoke<void>("touch", {}); }
    void Upload(const std::string& text) { Invoke<void>("upload", {}, text); }
};

class TestListener : public RpcEventListener {
  public:
    RpcEventTable EventTable() override {
        RpcEventTable table("TestListener");
        table.Add("onText", this, &TestListener::OnText);
        return table;
    }
    void OnText(const std::string& text, std::int32_t number) {
        if (text == "fail") throw Engine::InvalidOperationError("this handler fails");
        std::lock_guard lock(_mutex);
        _texts += text + std::to_string(number) + " ";
    }
    std::string Texts() const {
        std::lock_guard lock(_mutex);
        return _texts;
    }

  private:
    mutable std::mutex _mutex;
    std::string _texts;
};

/// Keeps log lines out of the test's own output.
class QuietLogger : public IRpcLogger {
  public:
    void Debug(const std::string&) override {}
    void Error(const std::string&) override { ++errors; }
    void Exception(const std::exception_ptr&) override { ++errors; }
    std::atomic<int> errors = 0;
};

class RpcConnectionTest : public testing::Test {
  protected:
    RpcConnectionTest() {
        RpcLog::SetLogger(logger);
        connection->ConnectionFailed.Add([this] { ++losses; });
    }
    void Connect() { connection->Connect(peer.Host(), peer.Port()); }
    bool IsLost() { return connection->State() == RpcConnectionState::ConnectionFailed && losses == 1; }

    std::shared_ptr<QuietLogger> logger = std::make_shared<QuietLogger>();
    std::atomic<int> losses = 0;
    ScriptedPeer peer;
    std::shared_ptr<RpcConnection> connection = std::make_shared<RpcConnection>();
    std::shared_ptr<TestService> service = connection->Create<TestService>();
};

}  // namespace

TEST_F(RpcConnectionTest, HandlesCallsFromManyThreadsAtOnce) {
    peer.On("add", [](const auto& request, auto& response) {
        const auto a = ResultDecoder<std::int32_t>::Decode(request.arguments(0));
        const auto b = ResultDecoder<std::int32_t>::Decode(request.arguments(1));
        *response.mutable_result() = ScriptedPeer::Encode(a + b);
    });
    EXPECT_THROW(service->Add(1, 2), RpcConnectionException);
    Connect();
    std::vector<std::future<void>> callers;
    for (int caller = 0; caller < 8; ++caller) {
        callers.push_back(std::async(std::launch::async, [this, caller] {
            for (int i = 0; i < 50; ++i) EXPECT_EQ(service->Add(caller, i), caller + i);
        }));
    }
    for (auto& caller : callers) caller.get();
    EXPECT_EQ(connection->PendingCount(), 0);

    const auto request = peer.Request("add");
    EXPECT_EQ(request.service(), "TestService");
    EXPECT_EQ(request.id().size(), 36u);
    service->Touch();
    EXPECT_EQ(peer.Request("touch").arguments_size(), 0);
}

TEST_F(RpcConnectionTest, ErrorRepliesThrowTheErrorOfTheirCode) {
    Connect();
    peer.Fails("touch", 404, 7);
    try {
        service->Touch();
        FAIL();
    } catch (const ErrorCode404Exception& error) {
        EXPECT_EQ(error.Id(), 7);
        EXPECT_NE(error.Message().find("404"), std::string::npos);
    }
    peer.Fails("touch", 12345, -1LL << 40);
    try {
        service->Touch();
        FAIL();
    } catch (const RpcException& error) {
        EXPECT_EQ(error.Code(), 12345);
        EXPECT_EQ(error.Id(), -1LL << 40);
    }
    using Kind = RpcExceptionFactory::Kind;
    EXPECT_THROW(RpcConnection({Kind::Of<ErrorCode404Exception>()}), Engine::DuplicateKeyError);
}

TEST_F(RpcConnectionTest, WaitingCallsEndWithATimeoutCancellationOrDisconnect) {
    Connect();
    peer.Ignores("add");

    Engine::CancellationSource source;
    auto cancelled = std::async(std::launch::async, [&] { service->Add(1, 2, source.Token()); });
    EXPECT_TRUE(Eventually([&] { return connection->PendingCount() == 1; }));
    source.Cancel();
    EXPECT_THROW(cancelled.get(), Engine::OperationCancelledError);

    connection->SetCallTimeout(100ms);
    EXPECT_THROW(service->Add(1, 2), RpcTimeoutException);

    connection->SetCallTimeout(60s);
    auto waiting = std::async(std::launch::async, [&] { service->Add(1, 2); });
    EXPECT_TRUE(Eventually([&] { return connection->PendingCount() == 1; }));
    connection->Disconnect();
    EXPECT_THROW(waiting.get(), RpcConnectionException);
    EXPECT_EQ(connection->State(), RpcConnectionState::Disconnected);
    EXPECT_EQ(losses, 0);
}

TEST_F(RpcConnectionTest, DeliversEventsInOrderAndOnlyWhileSwitchedOn) {
    const auto early = std::make_shared<TestListener>();
    const auto listener = std::make_shared<TestListener>();
    connection->RegisterListener(early);  // removed by the Connect below
    Connect();
    connection->RegisterListener(listener);
    connection->RegisterListener(listener);
    EXPECT_EQ(logger->errors, 1);

    connection->SetEventsEnabled(false);
    peer.Push("TestListener", "onText", std::string("a"), 1);
    peer.Push("TestListener", "onText", std::string("fail"), 2);
    peer.Push("TestListener", "onText", std::string("too few"));
    ScriptedPeer::RpcValue broken;
    broken.set_payload("\x0A\x7F");
    peer.PushValues("TestListener", "onText", {broken, ScriptedPeer::Encode(3)});
    peer.Push("TestListener", "ontext", std::string("other event"), 4);
    peer.Push("TestListener", "onText", std::string("b"), 5);
    service->Touch();  // all of them have arrived by now
    EXPECT_EQ(listener->Texts(), "");
    connection->SetEventsEnabled(true);
    EXPECT_TRUE(Eventually([&] { return listener->Texts() == "a1 b5 "; })) << listener->Texts();
    EXPECT_EQ(early->Texts(), "");

    connection->UnregisterListener(listener);
    peer.Push("TestListener", "onText", std::string("c"), 6);
    service->Touch();
    connection->Disconnect();
    EXPECT_EQ(listener->Texts(), "a1 b5 ");
}

TEST_F(RpcConnectionTest, HeartbeatsKeepTheConnectionAliveAndSilenceEndsIt) {
    const auto lasts = [&](std::chrono::milliseconds interval) {
        losses = 0;
        connection->SetHeartbeatInterval(interval);
        Connect();
        const int before = peer.HeartbeatCount();
        EXPECT_TRUE(Eventually([&] { return peer.HeartbeatCount() >= before + 5 || losses > 0; }));
        if (connection->State() == RpcConnectionState::Connected) return true;
        EXPECT_TRUE(Eventually([&] { return losses > 0; }));  // the event follows a moment later
        return false;
    };
    // On a busy machine, an answer may come too late.
    ASSERT_TRUE(lasts(300ms) || lasts(1s) || lasts(4s));

    peer.SetAnswersHeartbeats(false);
    EXPECT_TRUE(Eventually([&] { return IsLost(); }));
}

TEST_F(RpcConnectionTest, ARequestThatNobodyReadsEndsTheConnection) {
    // The network breaks during an upload: the data fills the system's buffers and stays there.
    Engine::TcpListener deaf("127.0.0.1", 0);
    connection->SetHeartbeatInterval(500ms);
    connection->SetCallTimeout(60s);
    connection->Connect("127.0.0.1", deaf.Port());
    const auto accepted = deaf.Accept();
    EXPECT_THROW(service->Upload(std::string(8 << 20, 'x')), RpcConnectionException);
    EXPECT_TRUE(Eventually([&] { return IsLost(); }));
}

TEST_F(RpcConnectionTest, BadFramesAtMostEndTheConnection) {
    struct Case {
        const char* name;
        std::string bytes;
        bool isFatal;
    };
    const Case cases[] = {
        {"empty frame", std::string(4, 0), false},
        {"heartbeat", {0, 0, 0, 1, 1}, false},
        {"neither response nor event", {0, 0, 0, 2, 0x1A, 0}, false},
        {"not a message", {0, 0, 0, 3, 0x0A, 0x7F, 0}, false},
        {"response without an id", {0, 0, 0, 2, 0x0A, 0}, false},
        {"negative length", std::string(4, char(0xFF)), true},
        {"too long", {0x7F, 0, 0, 0}, true},
    };
    peer.Returns("add", 5);
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        losses = 0;
        Connect();
        EXPECT_EQ(service->Add(2, 3), 5);
        peer.SendBytes(test.bytes);
        if (test.isFatal) {
            EXPECT_TRUE(Eventually([&] { return IsLost(); }));
        } else {
            EXPECT_EQ(service->Add(2, 3), 5);
        }
    }
}

TEST_F(RpcConnectionTest, AHandlerOfALostConnectionMayReconnect) {
    peer.Returns("add", 5);
    connection->ConnectionFailed.Add([this] { Connect(); });
    Connect();
    for (int loss = 1; loss <= 3; ++loss) {
        peer.Ignores("add");
        auto waiting = std::async(std::launch::async, [&] { service->Add(1, 2); });
        EXPECT_TRUE(Eventually([&] { return connection->PendingCount() == 1; }));
        peer.Returns("add", 5);
        peer.Drop();
        EXPECT_THROW(waiting.get(), RpcConnectionException);  // although the connection is back immediately
        EXPECT_TRUE(Eventually([&] { return peer.ClientCount() == loss + 1; }));
        EXPECT_TRUE(Eventually([&] { return connection->State() == RpcConnectionState::Connected; }));
        EXPECT_EQ(service->Add(2, 3), 5);
    }
    EXPECT_EQ(losses, 3);
}

TEST_F(RpcConnectionTest, AFailureToConnectSaysWhy) {
    for (const auto& [host, port] : {std::pair("127.0.0.1", 1), std::pair("no such host", 2222)}) {
        try {
            connection->Connect(host, port);
            FAIL();
        } catch (const RpcConnectionException& error) {
            EXPECT_NE(error.Message().find(host), std::string::npos);
            EXPECT_TRUE(error.Inner());
        }
        EXPECT_EQ(connection->State(), RpcConnectionState::ConnectionFailed);
    }
    EXPECT_EQ(losses, 0);
}

TEST_F(RpcConnectionTest, GivesUpOnAHostThatDoesNotAnswer) {
    // Nobody accepts connections here, so the system stops answering once its short queue is full.
    const int silent = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof(address);
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(silent, 0), 0);
    ASSERT_EQ(getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size), 0);
    const auto connect = [&] { connection->Connect("127.0.0.1", ntohs(address.sin_port)); };
    const auto inQueue = Engine::TcpSocket::Connect("127.0.0.1", ntohs(address.sin_port), 30s);

    connection->SetConnectTimeout(100ms);
    try {
        connect();
        FAIL();
    } catch (const RpcConnectionException& error) {
        EXPECT_THROW(std::rethrow_exception(error.Inner()), RpcConnectionException);
    }

    connection->SetConnectTimeout(60s);
    auto connecting = std::async(std::launch::async, connect);
    std::this_thread::sleep_for(20ms);
    connection->Close();
    EXPECT_EQ(connecting.wait_for(30s), std::future_status::ready);
    EXPECT_THROW(connecting.get(), RpcConnectionException);
    close(silent);
}

TEST_F(RpcConnectionTest, CanBeDestroyedAtAnyMoment) {
    for (int i = 0; i < 60; ++i) {
        auto mine = std::make_shared<RpcConnection>();
        auto proxy = mine->Create<TestService>();
        std::thread caller([&, proxy = std::move(proxy)] {
            try {
                mine->Connect(peer.Host(), peer.Port());
                while (true) proxy->Touch();
            } catch (const RpcConnectionException&) {
            }
        });
        std::this_thread::sleep_for(std::chrono::microseconds(i * 50));
        if (i % 3 == 0) peer.Drop();
        mine->Close();
        caller.join();
    }
}
