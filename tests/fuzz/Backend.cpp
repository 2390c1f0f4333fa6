#include <google/protobuf/stubs/logging.h>

#include "Damage.h"
#include "engine/runtime/Journal.h"
#include "servers/backend/BackendClient.h"
#include "tarnwick/backend/protocol/Analytics.pb.h"
#include "tarnwick/backend/protocol/Inventory.pb.h"
#include "tarnwick/backend/protocol/Relationships.pb.h"
#include "tarnwick/backend/protocol/Statistics.pb.h"
#include "tarnwick/backend/rpc/RpcCodecFactory.h"

/// Damaged and hostile calls for the backend. Each must be answered, and none may surprise it.
///
///     build/check/tests/backend-fuzz -max_total_time=600

using namespace Servers;
namespace Rpc = Vornhelm::RpcSupport;
namespace Records = Vornhelm::Brannic::Protobuf;

namespace {

constexpr const char* login = "token\n0f8fad5b-d9cb-469f-a165-70867728950e";
constexpr int internalError = 500;

Rpc::Protobuf::RpcRequest Call(const char* service, const char* method, const auto&... arguments) {
    Rpc::Protobuf::RpcRequest request;
    request.set_service(service);
    request.set_method(method);
    ((*request.add_arguments() = Rpc::ParameterEncoder<std::decay_t<decltype(arguments)>>::Encode(arguments)),
     ...);
    return request;
}

/// What the game asks, as it travels.
std::vector<Engine::Bytes> Calls(AccountId self, AccountId other) {
    using Text = std::string;
    using Texts = std::vector<std::string>;
    const std::vector statuses{Records::Friend};
    Records::StatUpdate level;
    level.set_name("level");
    level.set_intdata(3);
    const std::string friends = "FriendsRemoteService", player = std::to_string(other);
    std::vector<Engine::Bytes> calls;
    for (const Rpc::Protobuf::RpcRequest& call :
         {Call("TestAuthRemoteService", "auth", Text("game"), Text("1"), Records::Unknown, Text(login)),
          Call("HandshakeRemoteService", "handshake", Text("x")), Call("PlayerRemoteService", "getPlayer"),
          Call("FriendsRemoteService", "getPlayerFriends", statuses, 0, 10),
          Call("FriendsRemoteService", "getPlayerFriendsIds", statuses),
          Call("FriendsRemoteService", "getPlayerFriendById", player),
          Call("FriendsRemoteService", "getAvatars", Texts{"av0123456789abcdef", "x"}),
          Call("FriendsRemoteService", "ignoreFriendRequest", player),
          Call("FriendsRemoteService", "blockFriend", player),
          Call("FriendsRemoteService", "unblockFriend", std::to_string(self)),
          Call("PlayerStatsRemoteService", "getStats"),
          Call("PlayerStatsRemoteService", "storeStats", std::vector{level},
               std::vector<Records::AchievementUpdate>()),
          Call("InventoryRemoteService", "getInventoryItemDefinitions"),
          Call("InventoryRemoteService", "getPlayerInventory"),
          Call("InventoryRemoteService", "exchangeInventoryItems", Text("veteran1"),
               std::vector<Records::CurrencyAmount>(1), std::vector<std::int32_t>{1}),
          Call("StorageRemoteService", "readAllFiles"),
          Call("StorageRemoteService", "writeFile", Text("name"), Engine::Bytes{1, 2, 3}),
          Call("GameSettingsRemoteService", "getGameSettings"),
          Call("AnalyticsRemoteService", "event", std::vector<Records::UserEvent>(2))}) {
        const std::string bytes = call.SerializeAsString();
        calls.emplace_back(bytes.begin(), bytes.end());
    }
    return calls;
}

struct World {
    World() { google::protobuf::SetLogHandler(nullptr); }

    Store store{":memory:", "assets/Services"};
    const AccountId self = store.Accounts().SignIn(login).value();
    const AccountId other = store.Accounts().SignIn("other\n0f8fad5b-d9cb-469f-a165-70867728950e").value();
    const std::string session = store.Accounts().OpenSession(self);
    const std::vector<Engine::Bytes> calls = Calls(self, other);
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, size_t size) {
    Engine::Journal::SetEnabled(false);
    Engine::Journal::TakeErrors();
    static auto world = std::make_unique<World>();
    static int count = 0;
    if (++count % 5000 == 0) world = std::make_unique<World>();

    FuzzedDataProvider data(bytes, size);
    BackendClient client(world->store);
    if (data.ConsumeBool()) client.Answer(Call("HandshakeRemoteService", "handshake", world->session));
    while (data.remaining_bytes() > 0) {
        const Engine::Bytes message = Damage(world->calls, data);
        Rpc::Protobuf::RpcRequest request;
        if (!request.ParseFromArray(message.data(), int(message.size()))) continue;
        const Rpc::Protobuf::RpcResponse response = client.Answer(request);
        if (response.id() != request.id() || response.has_result() == response.has_error()) __builtin_trap();
        if (response.error().code() == internalError) __builtin_trap();
    }
    return 0;
}
