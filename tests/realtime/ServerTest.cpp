#include "realtime/Server.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "TestPlayer.h"
#include "engine/system/EchoRequest.h"
#include "realtime/network/Host.h"

using namespace Realtime;
using namespace Realtime::Testing;
using Kind = RoomCallbackKind;

namespace {

// The same clients over real sockets; the rules themselves are tested without them.
class Server : public testing::Test {
  protected:
    Realtime::Server server{{.port = 0, .maxClients = 3}};

    static bool Wait(std::initializer_list<TestPlayer*> players, const std::function<bool()>& condition,
                     int ms = 15000) {
        for (; ms > 0; ms -= 5) {
            for (TestPlayer* player : players) player->client.Update();
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return false;
    }
    /// Both see the same room. One of them may hear of the last change a little later.
    static void ExpectAgreement(TestPlayer& ann, TestPlayer& ben) {
        Wait({&ann, &ben}, [&] { return ben.State() == ann.State(); });
        EXPECT_EQ(ben.State(), ann.State());
    }
    void Connect(TestPlayer& player) {
        player->settings.port = server.Port();
        ASSERT_TRUE(player->ConnectUsingSettings("1"));
        ASSERT_TRUE(Wait({&player}, [&] { return player.Has(Kind::MasterServerConnected); }));
    }
};

TEST_F(Server, TwoPlayersMeet) {
    TestPlayer ann(MakeNetworkLink(), "ann"), ben(MakeNetworkLink(), "ben");
    for (TestPlayer* player : {&ann, &ben}) {
        Connect(*player);
        ASSERT_TRUE((*player)->JoinOrCreateRoom("room", {.playerTimeToLive = 1000}, {}));
        ASSERT_TRUE(Wait({&ann, &ben}, [&] { return (*player)->InRoom(); }));
    }
    TestPlayer::Object* body = ann.Make("Tr_desert", {Engine::Bytes(20000, 7)});
    body->SetStreaming(true);
    ann->Call(*body, "Die", {1});
    ASSERT_TRUE(Wait({&ann, &ben}, [&] {
        const auto* const seen = ben.Find(body->ViewId());
        return body->calls.size() == 1 && seen && seen->calls.size() == 1 && seen->items.size() > 3;
    }));
    ExpectAgreement(ann, ben);
    EXPECT_TRUE(server.HasPlayer("room", "ann"));
    EXPECT_FALSE(server.HasPlayer("room", "cy"));
    EXPECT_FALSE(server.HasPlayer("oom", "ann"));
    EXPECT_EQ(ben.callLog, ann.callLog);
    EXPECT_TRUE(Wait({&ann}, [&] { return ann->ClientsOnline() == 2; }));

    ann->SetPlayerProperties(ann->LocalPlayer(), {{"last", true}});
    ann->Disconnect();
    ASSERT_TRUE(Wait({&ann, &ben}, [&] { return ann.Has(Kind::Disconnected); }));
    ASSERT_TRUE(Wait({&ben}, [&] { return ben.Has(Kind::PlayerActivityChanged); }));
    EXPECT_TRUE(ben->FindPlayer(1)->Properties()->Has("last")) << "what was said before the farewell arrives";
    const double time = ann->ServerTime();
    EXPECT_TRUE(ann->ReconnectAndRejoin());
    EXPECT_NEAR(ann->ServerTime(), time, 1) << "the match's clock goes on meanwhile";
    ASSERT_TRUE(Wait({&ann, &ben}, [&] { return ben.Count(Kind::PlayerActivityChanged) == 2; }));
    ExpectAgreement(ann, ben);
    EXPECT_TRUE(ann->InRoom());
}

TEST_F(Server, RefusalsSayWhy) {
    TestPlayer ann(MakeNetworkLink(), "ann");
    ann->settings = {.address = "127.0.0.1", .port = 9};  // nobody listens there
    ASSERT_TRUE(ann->ConnectUsingSettings("1"));
    ASSERT_TRUE(Wait(
        {&ann}, [&] { return ann.Has(Kind::ConnectFailed); }, 1000))
        << "at once, not after 5 s";
    EXPECT_EQ(ann.Last(Kind::ConnectFailed)[0].As<DisconnectCause>(), DisconnectCause::ExceptionOnConnect);

    ann.callbacks.clear();
    ann->settings.address = "no-such-host.invalid";
    ASSERT_TRUE(ann->ConnectUsingSettings("1"));
    ASSERT_TRUE(Wait({&ann}, [&] { return ann.Has(Kind::ConnectFailed); }));
    EXPECT_EQ(ann.Last(Kind::ConnectFailed)[0].As<DisconnectCause>(), DisconnectCause::ExceptionOnConnect);

    ann->settings.address = "127.0.0.1";
    TestPlayer ben(MakeNetworkLink(), "ben"), cid(MakeNetworkLink(), "cid"), dora(MakeNetworkLink(), "dora");
    for (TestPlayer* player : {&ann, &ben, &cid}) Connect(*player);
    dora->settings.port = server.Port();
    ASSERT_TRUE(dora->ConnectUsingSettings("1"));
    ASSERT_TRUE(Wait({&dora}, [&] { return dora.Has(Kind::ConnectFailed); }));
    EXPECT_EQ(dora.Last(Kind::ConnectFailed)[0].As<DisconnectCause>(),
              DisconnectCause::DisconnectByServerUserLimit);
    EXPECT_EQ(server.ClientCount(), 3);

    ann->Disconnect();
    ASSERT_TRUE(Wait({&ann}, [&] { return ann.Has(Kind::Disconnected); }));
    Connect(dora);
}

TEST_F(Server, TheConnectionLivesWhileTheGameLoads) {
    TestPlayer ann(MakeNetworkLink(), "ann");
    Connect(ann);
    std::this_thread::sleep_for(std::chrono::milliseconds(SilenceLimit + 2000));
    ann->Update();
    EXPECT_TRUE(ann->IsConnected());
}

TEST_F(Server, AnswersEchoRequests) {
    const Engine::EchoRequest request("127.0.0.1", server.Port());
    ASSERT_TRUE(Wait({}, [&] { return request.IsDone(); }));
    EXPECT_GE(request.Milliseconds(), 0);
}

// The tables and the past of a room may be longer than anything that a client may say.
TEST_F(Server, LongAnswersArrive) {
    TestPlayer ann(MakeNetworkLink(), "ann"), ben(MakeNetworkLink(), "ben");
    for (TestPlayer* player : {&ann, &ben}) Connect(*player);
    ann->JoinOrCreateRoom("room", {.playerTimeToLive = 20000}, {});
    ASSERT_TRUE(Wait({&ann}, [&] { return ann->InRoom(); }));
    const auto writeMuch = [&](std::uint8_t mark) {
        ann->SetRoomProperties({{"much", Engine::Bytes(900 << 10, mark)}});
        return Wait({&ann}, [&] { return ann.Count(Kind::RoomPropertiesChanged) == mark; });
    };
    const auto seenByBen = [&] {
        return ben->CurrentRoom()->properties->Get("much", Engine::Bytes{0}).front();
    };
    ASSERT_TRUE(writeMuch(1));
    const TestPlayer::Object* radar = ann.MakeForRoom("RadarManager");
    for (int i = 0; i < 15; ++i) ann->Call(*radar, "Report", {Engine::Bytes(20 << 10)}, true);
    ASSERT_TRUE(Wait({&ann}, [&] { return radar->calls.size() == 15; }));

    ben->JoinRoom("room");
    ASSERT_TRUE(Wait({&ann, &ben}, [&] { return ben->InRoom(); }));
    EXPECT_EQ(seenByBen(), 1);
    EXPECT_EQ(ben.Find(radar->ViewId())->calls.size(), 15u);

    ben->Disconnect();
    ASSERT_TRUE(Wait({&ann, &ben}, [&] { return ann.Has(Kind::PlayerActivityChanged); }));
    for (const std::uint8_t mark : {2, 3, 4}) ASSERT_TRUE(writeMuch(mark));
    ASSERT_TRUE(ben->ReconnectAndRejoin());
    ASSERT_TRUE(Wait({&ann, &ben}, [&] { return ben->InRoom(); }));
    EXPECT_EQ(seenByBen(), 4);
}

// One phone that does not keep up must not cost the server its memory, nor the others their match.
TEST_F(Server, AClientThatReceivesNothingGoesAway) {
    TestPlayer ann(MakeNetworkLink(), "ann");
    Connect(ann);
    ann->JoinOrCreateRoom("room", {.playerTimeToLive = 10000}, {});
    ASSERT_TRUE(Wait({&ann}, [&] { return ann->InRoom(); }));

    Host frozen;
    ENetAddress address{};
    enet_address_set_host(&address, "127.0.0.1");
    address.port = server.Port();
    ENetPeer* peer = enet_host_connect(frozen.Get(), &address, 2, 0);
    const auto send = [&](const Engine::Bytes& message) {
        enet_peer_send(peer, 0, Host::MakePacket(message, Channel::Ordered));
    };
    ASSERT_TRUE(Wait({&ann}, [&] {
        for (ENetEvent event; frozen.Next(event);) {
            if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
            if (event.type != ENET_EVENT_TYPE_CONNECT) continue;
            send(Wire::Encode(Wire::Login{.gameVersion = "1"}));
            send(Wire::Encode(Wire::EnterRoom{.name = "room"}));
        }
        return ann->PlayerCount() == 2;
    }));

    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 6; ++i) ann->SetRoomProperties({{"much", Engine::Bytes(900 << 10, std::uint8_t(i))}});
    ASSERT_TRUE(Wait({&ann}, [&] { return ann.Has(Kind::PlayerActivityChanged); }));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(SilenceLimit - 1000))
        << "because of what waits for it, not of its silence";
    ASSERT_TRUE(Wait({&ann}, [&] { return ann.Count(Kind::RoomPropertiesChanged) == 6; }));
}

TEST_F(Server, ATakenAddressIsAnError) {
    EXPECT_THROW(Realtime::Server({.port = server.Port()}), Engine::InvalidOperationError);
}

}  // namespace
