#include "servers/backend/BackendServer.h"

#include <gtest/gtest.h>
#include <pthread.h>
#include <unistd.h>

#include <random>

#include "engine/runtime/Guid.h"
#include "protocol/backend/Inventory.pb.h"
#include "protocol/backend/Relationships.pb.h"
#include "protocol/backend/Statistics.pb.h"
#include "servers/OutsideSocket.h"
#include "servers/backend/Wire.h"
#include "servers/store/Store.h"

using namespace Servers;
using namespace Vornhelm::RpcSupport;
namespace Records = Vornhelm::Brannic::Protobuf;

namespace {

class BackendServerTest : public testing::Test {
  protected:
    ~BackendServerTest() override { std::filesystem::remove_all(folder); }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    Store store{folder / "players.sqlite"};
    BackendServer server{store, {.port = 0}};
};

const std::string Login = "token\npassword";

}  // namespace

TEST_F(BackendServerTest, SignsInAndRecognisesTheSession) {
    Wire wire(server);
    EXPECT_EQ(wire.Call("PlayerRemoteService", "getPlayer").error().code(), 401);
    const std::string token = wire.SignIn(Login);
    const auto player = wire.Ask<Records::Player>("PlayerRemoteService", "getPlayer");
    EXPECT_EQ(player.playerstatus().onlinestatus(), Records::StateOnline);
    EXPECT_EQ(player.id(), std::to_string(store.Accounts().SignIn(Login).value()));

    Wire again(server);
    EXPECT_EQ(again.Call("HandshakeRemoteService", "handshake", std::string("x")).error().code(), 2203);
    EXPECT_FALSE(again.Call("HandshakeRemoteService", "handshake", token).has_error());
    const auto refused = again.Call("TestAuthRemoteService", "auth", std::string(), std::string(),
                                    Records::Unknown, std::string("token\nwrong"));
    EXPECT_EQ(refused.error().code(), 2201);
}

TEST_F(BackendServerTest, NobodyCanTryManyPasswords) {
    Wire owner(server), thief(server);
    owner.SignIn(Login);
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 5; ++i) {
        const auto answer = thief.Call("TestAuthRemoteService", "auth", std::string(), std::string(),
                                       Records::Unknown, "token\n" + std::to_string(i));
        EXPECT_EQ(answer.error().code(), 2201);
    }
    EXPECT_EQ(thief.Read(1), "");
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST_F(BackendServerTest, RefusesWhatItDoesNotUnderstand) {
    Wire wire(server);
    wire.SignIn(Login);
    EXPECT_EQ(wire.Call("ClanRemoteService", "getClan", std::string("x")).error().code(), 404);
    EXPECT_EQ(wire.Call("PlayerRemoteService", "getPlayer", 5).error().code(), 400);
    EXPECT_EQ(
        wire.Call("FriendsRemoteService", "getPlayerFriendById", std::optional<std::string>()).error().code(),
        400);
    Records::StatUpdate update;
    update.set_name("level");
    update.set_intdata(3);
    Records::StatUpdate unknown;
    unknown.set_name("height");
    using Updates = std::vector<Records::StatUpdate>;
    const std::vector<Records::AchievementUpdate> none;
    EXPECT_EQ(
        wire.Call("PlayerStatsRemoteService", "storeStats", Updates{update, unknown}, none).error().code(),
        3301);
    EXPECT_EQ(wire.Ask<Records::PlayerStats>("PlayerStatsRemoteService", "getStats").stats(0).intvalue(), 0);
    EXPECT_FALSE(wire.Call("PlayerStatsRemoteService", "storeStats", Updates{update}, none).has_error());
    EXPECT_EQ(wire.Ask<Records::PlayerStats>("PlayerStatsRemoteService", "getStats").stats(0).intvalue(), 3);
}

TEST_F(BackendServerTest, RefusesLongerListsThanTheGameSends) {
    Wire wire(server);
    wire.SignIn(Login);
    Records::StatUpdate update;
    update.set_name("level");
    EXPECT_EQ(wire.Call("PlayerStatsRemoteService", "storeStats", std::vector(3, update),
                        std::vector<Records::AchievementUpdate>())
                  .error()
                  .code(),
              400);
    EXPECT_EQ(wire.Call("FriendsRemoteService", "getPlayerFriendsIds", std::vector(101, Records::Friend))
                  .error()
                  .code(),
              400);
    EXPECT_EQ(wire.Call("InventoryRemoteService", "exchangeInventoryItems", std::string("veteran1"),
                        std::vector<Records::CurrencyAmount>(), std::vector<std::int32_t>(101))
                  .error()
                  .code(),
              400);
}

TEST_F(BackendServerTest, LimitsThePicturesInAnAnswer) {
    Wire wire(server);
    wire.SignIn(Login);
    const auto ask = [&](size_t count) {
        return wire.Call("FriendsRemoteService", "getAvatars", std::vector<std::string>(count, "unknown"));
    };
    const auto avatars = ResultDecoder<std::vector<Records::Avatar>>::Decode(ask(16).result());
    EXPECT_EQ(avatars.size(), 16u);
    EXPECT_EQ(ask(17).error().code(), 400);
}

TEST_F(BackendServerTest, HostileFramesOnlyEndTheirOwnConnection) {
    Wire healthy(server);
    healthy.SignIn(Login);
    const std::string frames[] = {
        std::string(4, char(0xFF)),           // negative length
        {0, 2, 0, 0},                         // too long before the sign-in
        FrameBytes(std::string(10, '\x7F')),  // not a message
    };
    for (const std::string& frame : frames) {
        Wire hostile(server);
        hostile.Send(frame);
        EXPECT_EQ(hostile.Read(1), "");
    }
    Wire cut(server);
    cut.Send({0, 0, 0, 9, 1});  // the rest never comes
    healthy.Send(FrameBytes("\x01"));
    EXPECT_EQ(healthy.Read(5), std::string({0, 0, 0, 1, 1}));
    EXPECT_FALSE(healthy.Call("PlayerRemoteService", "getPlayer").has_error());
}

TEST_F(BackendServerTest, MangledCallsHarmNobodyElse) {
    Wire healthy(server);
    healthy.SignIn(Login);
    const std::string token = Wire(server).SignIn("other\npassword");
    using Updates = std::vector<Records::StatUpdate>;
    const std::string frames[] = {
        CallFrame("HandshakeRemoteService", "handshake", token),
        CallFrame("FriendsRemoteService", "getPlayerFriends",
                  std::vector<Records::RelationshipStatus>{Records::Friend}, 0, 10),
        CallFrame("StorageRemoteService", "writeFile", std::string("name"), Engine::Bytes{1, 2, 3}),
        CallFrame("PlayerStatsRemoteService", "storeStats", Updates(2),
                  std::vector<Records::AchievementUpdate>()),
    };
    std::mt19937 random(7);
    for (int i = 0; i < 100; ++i) {
        Wire hostile(server);
        try {
            hostile.Send(frames[0]);
            for (std::string bytes : frames) {
                for (int changes = i % 4; changes >= 0; --changes) {
                    bytes[random() % bytes.size()] = char(random());
                }
                hostile.Send(bytes);
            }
        } catch (const Engine::SocketError&) {
            // The server has closed the connection.
        }
    }
    EXPECT_FALSE(healthy.Call("PlayerRemoteService", "getPlayer").has_error());
}

TEST_F(BackendServerTest, GivesVeteranMedalsForTheHighestLevel) {
    Wire wire(server);
    wire.SignIn(Login);
    const AccountId account = store.Accounts().SignIn(Login).value();
    const auto exchange = [&](const std::string& name, std::vector<std::int32_t> items) {
        return wire.Call("InventoryRemoteService", "exchangeInventoryItems", name,
                         std::vector<Records::CurrencyAmount>(), items);
    };
    EXPECT_EQ(exchange("veteran1", {}).error().code(), 3402);
    store.Accounts().AddExperience(account, 74'100);
    EXPECT_EQ(exchange("veteran5", {}).error().code(), 3401);
    EXPECT_EQ(exchange("veteran2", {}).error().code(), 3402);

    std::vector<std::int32_t> medals;
    for (int step = 1; step <= 4; ++step) {
        store.Accounts().AddExperience(account, 74'100 - store.Accounts().Find(account)->experience);
        store.Accounts().SetStat(account, "level", 50);
        const auto response = exchange("veteran" + std::to_string(step), medals);
        ASSERT_TRUE(response.has_result()) << step;
        const auto change = ResultDecoder<Records::InventoryChange>::Decode(response.result());
        EXPECT_EQ(change.items(0).definitionid(), 104 + step);
        medals = {change.items(0).id()};
        EXPECT_EQ(store.Accounts().Find(account)->experience, 0);
        EXPECT_EQ(store.Accounts().Stats(account).at("level"), 0);
    }
    store.Accounts().AddExperience(account, 74'100);
    EXPECT_EQ(exchange("veteran1", {}).error().code(), 3402);
}

TEST_F(BackendServerTest, AnAccountHasFourConnectionsAtMost) {
    std::vector<std::unique_ptr<Wire>> wires;
    for (int i = 0; i < 5; ++i) {
        wires.push_back(std::make_unique<Wire>(server));
        wires.back()->SignIn(Login);
    }
    EXPECT_EQ(wires[0]->Read(1), "");
    for (int i = 1; i < 5; ++i)
        EXPECT_FALSE(wires[size_t(i)]->Call("PlayerRemoteService", "getPlayer").has_error());
}

TEST_F(BackendServerTest, OneNetworkCannotFillTheDisk) {
    Wire wire(server);
    wire.SignIn(Login);
    const auto upload = [&] {
        return wire.Call("StorageRemoteService", "writeFile", std::string("name"), Engine::Bytes(64 << 10))
            .error()
            .code();
    };
    EXPECT_EQ(upload(), 0);
    size_t files = 0;
    while (store.TakeSpace("127.0.0.1", 64 << 10)) ++files;
    EXPECT_GT(files, 500u) << "too few files for 500 players behind one address";
    while (store.TakeSpace("127.0.0.1", 1 << 10)) {
    }
    EXPECT_EQ(upload(), 8001);
    EXPECT_TRUE(store.TakeSpace("127.0.0.2", 64 << 10));
}

TEST_F(BackendServerTest, SurvivesALackOfThreads) {
    Wire(server).SignIn(Login);
    pthread_attr_t usual, endless;
    ASSERT_EQ(pthread_getattr_default_np(&usual), 0);
    ASSERT_EQ(pthread_attr_init(&endless), 0);
    ASSERT_EQ(pthread_attr_setstacksize(&endless, size_t(1) << 47), 0);  // as much as the whole address space
    ASSERT_EQ(pthread_setattr_default_np(&endless), 0);
    const int refused = OpenFrom("127.0.0.1", "127.0.0.1", server.Port(), true);
    char byte;
    EXPECT_LE(recv(refused, &byte, 1, 0), 0);
    close(refused);
    ASSERT_EQ(pthread_setattr_default_np(&usual), 0);
    Wire(server).SignIn(Login);
}

TEST_F(BackendServerTest, SaysThatItIsClosed) {
    BackendServer closed(store, {.port = 0, .isClosedForMaintenance = true});
    Wire wire(closed);
    EXPECT_EQ(wire.Call("TestAuthRemoteService", "auth").error().code(), 9999);
}
