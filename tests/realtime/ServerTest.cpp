#include "realtime/Server.h"

#include <gtest/gtest.h>

#include <chrono>
#include <optional>
#include <thread>

#include "TestPlayer.h"
#include "engine/system/EchoRequest.h"
#include "realtime/network/Host.h"

using namespace Realtime;
using namespace Realtime::Testing;
using Kind = RoomCallbackKind;

namespace {

// Clients over real sockets. ClientTest.cpp checks the rules without sockets.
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
    /// Expects both to see the same room. One of them may learn of the last change slightly later.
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
        ASSERT_TRUE((*player)->JoinOrCreateRoom("room", {.playerTimeToLive = 60'000}, {}));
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
    EXPECT_TRUE(ben->FindPlayer(1)->Properties()->Has("last"))
        << "the last change before disconnecting was lost";
    const double time = ann->ServerTime();
    EXPECT_TRUE(ann->ReconnectAndRejoin());
    EXPECT_NEAR(ann->ServerTime(), time, 1) << "the match's clock has jumped";
    ASSERT_TRUE(Wait({&ann, &ben}, [&] { return ben.Count(Kind::PlayerActivityChanged) == 2; }));
    ExpectAgreement(ann, ben);
    EXPECT_TRUE(ann->InRoom());
}

TEST_F(Server, FailedConnectionsReportTheReason) {
    TestPlayer ann(MakeNetworkLink(), "ann");
    ann->settings = {.address = "127.0.0.1", .port = 9};  // nobody listens there
    ASSERT_TRUE(ann->ConnectUsingSettings("1"));
    ASSERT_TRUE(Wait(
        {&ann}, [&] { return ann.Has(Kind::ConnectFailed); }, AnswerTimeout - 1000))
        << "the refusal was only noticed when the answer was overdue";
    EXPECT_EQ(ann.Last(Kind::ConnectFailed)[0].As<DisconnectCause>(), DisconnectCause::ExceptionOnConnect);

    ann.callbacks.clear();
    ann->settings.address = "no such host";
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

TEST_F(Server, TheConnectionStaysAliveWhileTheGameLoads) {
    TestPlayer ann(MakeNetworkLink(), "ann");
    Connect(ann);
    std::this_thread::sleep_for(std::chrono::milliseconds(SilenceLimit + 2000));
    ann->Update();
    EXPECT_TRUE(ann->IsConnected());
}

TEST_F(Server, AnswersEchoRequests) {
    int roundTrip = -1;
    // A request waits for 2 s. On a busy machine, the answer may take longer.
    for (int i = 0; i < 10 && roundTrip < 0; ++i) {
        const Engine::EchoRequest request("127.0.0.1", server.Port());
        ASSERT_TRUE(Wait({}, [&] { return request.IsDone(); }));
        roundTrip = request.Milliseconds();
    }
    EXPECT_GE(roundTrip, 0);
}

// A room's tables and missed events can be longer than anything that a client may send.
TEST_F(Server, LongAnswersFromTheServerArrive) {
    const Realtime::Server full({.port = 0});
    constexpr std::uint8_t count = 14;
    std::vector<std::unique_ptr<TestPlayer>> players;
    const auto wait = [&](const std::function<bool()>& condition) {
        return Wait({}, [&] {
            for (const auto& player : players) player->client.Update();
            return condition();
        });
    };
    const auto enter = [&] {
        TestPlayer& player = *players.emplace_back(
            std::make_unique<TestPlayer>(MakeNetworkLink(), std::to_string(players.size())));
        player->settings.port = full.Port();
        player->ConnectUsingSettings("1");
        ASSERT_TRUE(wait([&] { return player->IsConnected(); }));
        player->JoinOrCreateRoom("room", {.playerTimeToLive = 120'000}, {});
        ASSERT_TRUE(wait([&] { return player->InRoom(); }));  // earlier changes would not be sent
    };
    const auto sumSeenBy = [](const TestPlayer& player) {
        int sum = 0;
        for (const PlayerRef& other : player.client.CurrentRoom()->players) {
            sum += other->Properties()->Get("much", Engine::Bytes{0}).front();
        }
        return sum;
    };
    const auto fillTables = [&](std::uint8_t mark) {
        for (std::uint8_t i = 0; i < count; ++i) {
            Client& client = players[i]->client;
            client.SetPlayerProperties(client.LocalPlayer(), {{"much", Engine::Bytes(31 << 10, mark)}});
        }
        return wait([&] { return sumSeenBy(*players[0]) == count * mark; });
    };
    for (int i = 0; i < count; ++i) enter();
    ASSERT_TRUE(fillTables(1));
    enter();
    Client& last = players.back()->client;
    EXPECT_EQ(sumSeenBy(*players.back()), count);

    last.Disconnect();
    ASSERT_TRUE(wait([&] { return players[0]->Has(Kind::PlayerActivityChanged); }));
    ASSERT_TRUE(fillTables(2));
    ASSERT_TRUE(last.ReconnectAndRejoin());
    ASSERT_TRUE(wait([&] { return last.InRoom() && !last.HasWaitingEvents(); }));
    EXPECT_EQ(sumSeenBy(*players.back()), 2 * count);
}

// One phone that does not keep up must not cost the server its memory, or the others their match.
TEST_F(Server, AClientThatReceivesNothingIsDisconnected) {
    const auto goesAway = [](bool isLimitForAll, bool& isInTime) {
        Realtime::Server::Options options{.port = 0};
        // Low, because Ann has just joined and may not send much at once.
        (isLimitForAll ? options.maxUnsentOfAll : options.maxUnsent) = 40 << 10;
        const Realtime::Server strict(options);
        TestPlayer ann(MakeNetworkLink(), "ann");
        ann->settings.port = strict.Port();
        ann->ConnectUsingSettings("1");
        ASSERT_TRUE(Wait({&ann}, [&] { return ann->IsConnected(); }));
        ann->JoinOrCreateRoom("room", {.playerTimeToLive = 10000}, {});
        ASSERT_TRUE(Wait({&ann}, [&] { return ann->InRoom(); }));

        Host frozen;
        ENetAddress address{};
        enet_address_set_host(&address, "127.0.0.1");
        address.port = strict.Port();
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
        for (int i = 0; i < 10 && !ann.Has(Kind::PlayerActivityChanged); ++i) {
            ann->SetRoomProperties({{"much", Engine::Bytes(8 << 10, std::uint8_t(i))}});
            ASSERT_TRUE(Wait({&ann}, [&] { return ann.Count(Kind::RoomPropertiesChanged) == i + 1; }));
        }
        ASSERT_TRUE(Wait({&ann}, [&] { return ann.Has(Kind::PlayerActivityChanged); }));
        isInTime = std::chrono::steady_clock::now() - start < std::chrono::milliseconds(SilenceLimit - 1000);
    };
    for (const bool isLimitForAll : {false, true}) {
        SCOPED_TRACE(isLimitForAll);
        bool isInTime = false;
        // On a busy machine, the client's silence may be noticed first.
        for (int i = 0; i < 3 && !isInTime && !HasFatalFailure(); ++i) goesAway(isLimitForAll, isInTime);
        EXPECT_TRUE(isInTime) << "the client was disconnected for its silence, not for its backlog";
    }
}

// If all of it were kept, a client could request a lot of data, get kicked on purpose, and start again.
TEST_F(Server, LittleDataIsKeptForAKickedClient) {
    const Realtime::Server strict({.port = 0, .maxUnsent = 40 << 10});
    TestPlayer ann(MakeNetworkLink(), "ann");
    ann->settings.port = strict.Port();
    ann->ConnectUsingSettings("1");
    ASSERT_TRUE(Wait({&ann}, [&] { return ann->IsConnected(); }));
    ann->JoinOrCreateRoom("room", {.maxPlayers = 2}, {});
    ASSERT_TRUE(Wait({&ann}, [&] { return ann->InRoom(); }));
    int changes = 0;
    const auto change = [&](const char* key, int size) {
        ann->SetRoomProperties({{key, Engine::Bytes(size_t(size), 1)}});
        ++changes;
        return Wait({&ann}, [&] { return ann.Count(Kind::RoomPropertiesChanged) == changes; });
    };
    for (const char* const key : {"a", "b", "c", "d"}) ASSERT_TRUE(change(key, 8 << 10));

    Host frozen;
    ENetAddress address{};
    enet_address_set_host(&address, "127.0.0.1");
    address.port = strict.Port();
    ENetPeer* peer = enet_host_connect(frozen.Get(), &address, 2, 0);
    const auto send = [&](const Engine::Bytes& message) {
        enet_peer_send(peer, 0, Host::MakePacket(message, Channel::Ordered));
    };
    const Engine::Bytes login = Wire::Encode(Wire::Login{.gameVersion = "1"});
    bool isFrozen = false;
    ASSERT_TRUE(Wait({&ann}, [&] {
        for (ENetEvent event; !isFrozen && frozen.Next(event);) {
            if (event.type == ENET_EVENT_TYPE_CONNECT) send(login);
            if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
            enet_packet_destroy(event.packet);
            send(Wire::Encode(Wire::EnterRoom{.name = "room"}));  // the answer contains all properties
            send(login);                                          // a second login is a violation
            frozen.Flush();
            isFrozen = true;
        }
        return ann.Has(Kind::PlayerLeft);
    }));
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // the server checks four times a second
    ASSERT_TRUE(change("e", 1)) << "the server does not answer after its check";

    std::optional<DisconnectCause> cause;
    ASSERT_TRUE(Wait({&ann}, [&] {
        for (ENetEvent event; !cause && frozen.Next(event);) {
            if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
            if (event.type == ENET_EVENT_TYPE_DISCONNECT) cause = DisconnectCause(event.data);
        }
        return cause.has_value();
    }));
    EXPECT_EQ(*cause, DisconnectCause::InternalReceiveException) << "all data was kept for the kicked client";
}

TEST_F(Server, ATakenAddressThrowsAnError) {
    EXPECT_THROW(Realtime::Server({.port = server.Port()}), Engine::InvalidOperationError);
}

}  // namespace
