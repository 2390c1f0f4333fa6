#include "tarnwick/backend/client/core/BrannicClient.h"

#include <gtest/gtest.h>

#include <fstream>
#include <random>

#include "engine/runtime/Guid.h"
#include "servers/backend/BackendServer.h"
#include "servers/store/Store.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/core/BrannicClientException.h"
#include "tarnwick/backend/client/core/ErrorCodes.h"
#include "tarnwick/backend/client/services/FriendsClient.h"
#include "tarnwick/backend/rpc/RpcConnection.h"

using namespace Vornhelm::Brannic;
using Vornhelm::RpcSupport::ResultDecoder;

namespace {

class BrannicClientTest : public ClientFixture {
  protected:
    BrannicClientTest() {
        client->ConnectionFailed.Add([this] { ++losses; });
    }
    std::atomic<int> losses = 0;
};

}  // namespace

TEST_F(BrannicClientTest, ThereIsOneClientBetweenInitAndShutdown) {
    EXPECT_THROW(BrannicClient::Init("other", "1", BrannicPlatform::Ios), BrannicClientException);
    EXPECT_EQ(BrannicClient::Instance()->GameId(), "game");
    BrannicClient::Shutdown();
    EXPECT_FALSE(BrannicClient::IsInitialized());
    EXPECT_THROW(BrannicClient::Instance(), BrannicClientException);
    BrannicClient::Init("other", "1", BrannicPlatform::Ios);
    EXPECT_EQ(BrannicClient::Instance()->GameId(), "other");
}

TEST_F(BrannicClientTest, StartsWithoutAFolderForPictures) {
    BrannicClient::Shutdown();
    std::ofstream(folder / "file").put('x');
    BrannicClient::SetCachePath(folder / "file");  // no folder can be created in it
    BrannicClient::Init("game", "1.0", BrannicPlatform::Unknown);
    EXPECT_NE(FriendsClient::Instance(), nullptr);
}

TEST_F(BrannicClientTest, ReconnectsWithTheSessionToken) {
    EXPECT_THROW(client->ConnectAsync().Wait(), BrannicClientException);
    EXPECT_THROW((void)client->AuthenticateAsync(nullptr), Engine::ArgumentNullError);
    client->SetPrimaryHost(OwnAddress(2));  // nobody is there, and the fallback answers
    SignIn();
    EXPECT_TRUE(client->IsConnected());
    EXPECT_EQ(ResultDecoder<std::string>::Decode(peer.Request("handshake").arguments(0)), "session");

    peer.Drop();
    EXPECT_TRUE(Eventually([&] { return losses == 1; }));
    EXPECT_FALSE(client->IsConnected());
    EXPECT_TRUE(client->HasSession());
    client->ConnectAsync().Wait();
    EXPECT_TRUE(client->IsConnected());

    client->LogoutAsync().Wait();
    EXPECT_FALSE(client->HasSession());
    EXPECT_THROW(client->ConnectAsync().Wait(), BrannicClientException);
    EXPECT_EQ(losses, 1);
    int signIns = 0;
    for (const auto& request : peer.Requests()) signIns += request.method() == "auth";
    EXPECT_EQ(signIns, 1);
}

TEST_F(BrannicClientTest, ReconnectsOnceIfTwoAskForIt) {
    SignIn();
    peer.Drop();
    EXPECT_TRUE(Eventually([&] { return losses == 1; }));
    const auto one = client->ConnectAsync(), other = client->ConnectAsync();  // from two menus, say
    one.Wait();
    other.Wait();
    EXPECT_TRUE(client->IsConnected());
    int handshakes = 0;
    for (const auto& request : peer.Requests()) handshakes += request.method() == "handshake";
    EXPECT_EQ(handshakes, 2);
}

TEST_F(BrannicClientTest, ARefusedSessionAllowsANewSignIn) {
    peer.Fails("handshake", 2203);
    EXPECT_THROW(SignIn(), ErrorCode2203Exception);
    EXPECT_FALSE(client->HasSession());
    EXPECT_FALSE(client->IsConnected());
    peer.Returns("handshake", 0);
    SignIn();
    EXPECT_TRUE(client->IsConnected());
}

TEST_F(BrannicClientTest, AConnectionLostDuringTheSignInMakesItFailOrIsReported) {
    for (int i = 0; i < 20; ++i) {
        peer.On("handshake", [this](const auto&, auto&) { std::thread([this] { peer.Drop(); }).detach(); });
        losses = 0;
        bool hasFailed = false;
        try {
            SignIn();
        } catch (const Vornhelm::RpcSupport::RpcConnectionException&) {
            hasFailed = true;
        }
        EXPECT_TRUE(Eventually([&] { return hasFailed || losses == 1; }));
        EXPECT_TRUE(Eventually([&] { return !client->IsConnected(); }));
        EXPECT_EQ(losses, hasFailed ? 0 : 1);
    }
}

TEST_F(BrannicClientTest, SendsEachCredentialToItsService) {
    const auto signIn = [&](std::shared_ptr<ICredential> credential) {
        client->LogoutAsync().Wait();
        client->AuthenticateAsync(std::move(credential)).Wait();
        return peer.Request("auth");
    };
    EXPECT_EQ(signIn(std::make_shared<GoogleCredential>("code")).service(), "GoogleAuthRemoteService");
    EXPECT_EQ(signIn(std::make_shared<FacebookCredential>("")).service(), "FacebookAuthRemoteService");
    EXPECT_EQ(signIn(std::make_shared<TokenCredential>("token")).service(), "TestAuthRemoteService");
    const Engine::Bytes signature{1}, salt{2};
    const auto request =
        signIn(std::make_shared<GameCenterCredential>("id", "bundle", "url", signature, 77, salt, "name"));
    EXPECT_EQ(request.service(), "GameCenterAuthRemoteService");
    EXPECT_EQ(ResultDecoder<Engine::Bytes>::Decode(request.arguments(7)), salt);
    EXPECT_EQ(ResultDecoder<std::int64_t>::Decode(request.arguments(8)), 77);
    EXPECT_THROW(GoogleCredential(""), Engine::ArgumentNullError);
}

TEST_F(BrannicClientTest, DamagedFramesFromTheServerDoNoHarm) {
    peer.Returns("systemTime", std::int64_t(5));
    SignIn();
    const auto event = [](const std::string& listener, const std::string& name, const auto&... arguments) {
        Vornhelm::RpcSupport::Protobuf::RpcFrame frame;
        frame.mutable_event()->set_listener(listener);
        frame.mutable_event()->set_eventname(name);
        ((*frame.mutable_event()->add_arguments() = ScriptedPeer::Encode(arguments)), ...);
        return frame.SerializeAsString();
    };
    const std::string frames[] = {
        event("FriendsRemoteEventListener", "onFriendAdded", MakePlayer("1", Protobuf::Friend)),
        event("FriendsRemoteEventListener", "onPlayerStatusChanged", std::string("1"),
              Protobuf::PlayerStatus()),
        event("MatchmakingRemoteEventListener", "onReceivedInviteToLobby", MakePlayer("2"), std::string("a")),
        event("MatchmakingRemoteEventListener", "onLobbyMaxMembersChanged", std::uint8_t(4)),
        event("AdsRemoteEventListener", "onAdRewarded", 1, 2, 3, 4),  // of the wrong types
    };
    std::mt19937 random(7);
    for (int i = 0; i < 500; ++i) {
        std::string frame = frames[size_t(i) % std::size(frames)];
        for (int changes = i % 4; changes > 0; --changes) frame[random() % frame.size()] = char(random());
        if (i % 5 == 0) frame.resize(1 + random() % frame.size());
        peer.SendFrame(frame);
    }
    EXPECT_EQ(client->GetServerTimeAsync().GetResult(), 5);
    EXPECT_TRUE(client->IsConnected());
}

// --- Against the real server ---

namespace {

class RealServerTest : public testing::Test {
  protected:
    RealServerTest() { Start(); }
    ~RealServerTest() override {
        BrannicClient::Shutdown();
        server = nullptr;
        std::filesystem::remove_all(folder);
    }
    void Start() {
        server = std::make_unique<Servers::BackendServer>(store, Servers::BackendServer::Settings{address});
    }
    std::shared_ptr<BrannicClient> Init() {
        BrannicClient::SetCachePath(folder);
        BrannicClient::Init("game", "1.0", BrannicPlatform::Unknown);
        BrannicClient::Instance()->SetPrimaryHost(address);
        BrannicClient::Instance()->SetFallbackHost(address);
        return BrannicClient::Instance();
    }

    const std::string address = OwnAddress(1);
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    const std::shared_ptr<ICredential> credential = std::make_shared<TokenCredential>("token\npassword");
    Servers::Store store{folder / "players.sqlite"};
    std::unique_ptr<Servers::BackendServer> server;
};

}  // namespace

TEST_F(RealServerTest, SurvivesARestartOfTheServer) {
    const auto client = Init();
    client->AuthenticateAsync(credential).Wait();
    server = nullptr;
    EXPECT_TRUE(Eventually([&] { return !client->IsConnected(); }));
    EXPECT_THROW(client->ConnectAsync().Wait(), Vornhelm::RpcSupport::RpcConnectionException);
    Start();
    client->ConnectAsync().Wait();
    EXPECT_TRUE(client->IsConnected());
}

TEST_F(RealServerTest, ShutsDownAtAnyMoment) {
    for (int i = 0; i < 24; ++i) {
        const auto client = Init();
        const auto signIn = client->AuthenticateAsync(credential);
        std::this_thread::sleep_for(std::chrono::milliseconds(i * 5));
        if (i % 4 == 3) {
            server = nullptr;
            Start();
        }
        BrannicClient::Shutdown();
        EXPECT_TRUE(Eventually([&] { return signIn.IsCompleted(); }));
    }
}
