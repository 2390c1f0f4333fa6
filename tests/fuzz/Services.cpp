#include <google/protobuf/stubs/logging.h>

#include "DamagedMessage.h"
#include "engine/runtime/Journal.h"
#include "protocol/backend/Analytics.pb.h"
#include "protocol/backend/Inventory.pb.h"
#include "protocol/backend/Relationships.pb.h"
#include "protocol/backend/RpcCodecFactory.h"
#include "protocol/backend/Statistics.pb.h"
#include "protocol/players/Fudge.h"
#include "servers/backend/BackendClient.h"
#include "servers/players/PlayerClient.h"

/// Sends damaged and hostile messages to the backend and the player service. Each must be answered or
/// rejected as invalid, and none may cause any other error.
///
///     build/check/tests/services-fuzz -max_total_time=600

using namespace Servers;
using Engine::Json;
using Engine::JsonList;
using Engine::JsonMap;
namespace Rpc = Vornhelm::RpcSupport;
namespace Records = Vornhelm::Brannic::Protobuf;
using Vornhelm::Tarnwick::Fudge;

namespace {

constexpr const char* Login = "token\n0f8fad5b-d9cb-469f-a165-70867728950e";
constexpr int InternalError = 500;

Rpc::Protobuf::RpcRequest Call(const char* service, const char* method, const auto&... arguments) {
    Rpc::Protobuf::RpcRequest request;
    request.set_service(service);
    request.set_method(method);
    ((*request.add_arguments() = Rpc::ParameterEncoder<std::decay_t<decltype(arguments)>>::Encode(arguments)),
     ...);
    return request;
}

/// Returns calls that the game makes to the backend, serialised.
std::vector<Engine::Bytes> Calls(AccountId self, AccountId other) {
    using Text = std::string;
    using Texts = std::vector<std::string>;
    const std::vector statuses{Records::Friend};
    Records::StatUpdate level;
    level.set_name("level");
    level.set_intdata(3);
    const std::string player = std::to_string(other);
    std::vector<Engine::Bytes> calls;
    for (const Rpc::Protobuf::RpcRequest& call :
         {Call("TestAuthRemoteService", "auth", Text("game"), Text("1"), Records::Unknown, Text(Login)),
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

/// Returns the game's messages to the player service.
std::vector<JsonMap> Messages(const std::string& id, const std::string& lobby, const Json& item) {
    return {{{"kind", "search"}, {"query", "Player"}, {"page", 0}, {"size", 10}},
            {{"kind", "relations"}, {"relation", 4}, {"page", 0}, {"size", 10}},
            {{"kind", "conversations"}},
            {{"kind", "history"}, {"id", id}, {"page", 0}, {"size", 10}},
            {{"kind", "send"}, {"id", id}, {"value", "hello"}},
            {{"kind", "befriend"}, {"id", id}},
            {{"kind", "unfriend"}, {"id", id}},
            {{"kind", "avatar"}, {"id", "av0123456789abcdef"}},
            {{"kind", "setName"}, {"value", "Anna"}},
            {{"kind", "setAvatar"}, {"value", "/9j/4AAQ"}},
            {{"kind", "createLobby"}},
            {{"kind", "leaveLobby"}},
            {{"kind", "joinLobby"}, {"id", lobby}},
            {{"kind", "declineLobby"}, {"id", lobby}},
            {{"kind", "inviteLobby"}, {"id", id}},
            {{"kind", "kickLobby"}, {"id", id}},
            {{"kind", "revokeLobby"}, {"id", id}},
            {{"kind", "setLobby"}, {"setting", "levels"}, {"value", JsonList{"Quarry"}}},
            {{"kind", "setLobby"}, {"setting", "mode"}, {"value", "Defuse"}},
            {{"kind", "setLobby"}, {"setting", "setting"}, {"value", 1}},
            {{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}},
            {{"kind", "lobbyChat"}, {"value", "hello"}},
            {{"kind", "lobbyGame"}, {"game", "fra%room"}},
            {{"kind", "enterMatch"}, {"value", "fra%room"}},
            {{"kind", "matchChat"}, {"value", "hello"}, {"team", 1}},
            {{"kind", "matchStats"},
             {"totals", JsonList{1, 2}},
             {"weapons", JsonMap{{"44", JsonList{9, 3, 1, 0}}}}},
            {{"kind", "matchXp"}, {"xp", 500}},
            {{"kind", "matchDrop"}},
            {{"kind", "admit"}, {"player", id}, {"room", "room"}, {"flag", 1}},
            {{"kind", "itemState"}, {"item", item}, {"state", 1}},
            {{"kind", "buyItem"}, {"item", 401}, {"count", 1}},
            {{"kind", "openItem"}, {"item", item}},
            {{"kind", "craftItems"}, {"list", JsonList{item, item}}},
            {{"kind", "exchange"}}};
}

struct World {
    World() {
        google::protobuf::SetLogHandler(nullptr);
        players.isInRoom = [](const std::string&, AccountId) { return true; };
        for (const AccountId player : {self, other}) {
            players.Enter(player);
            players.CreateLobby(player);
        }
        for (const JsonMap& message :
             Messages(std::to_string(other), players.lobbies.Of(other)->id, store.Items().Of(self)[0].id)) {
            const std::string text = Json(message).Write(), frame = Fudge("token", 1).Encode(message);
            messages.emplace_back(text.begin(), text.end());
            frames.emplace_back(frame.begin(), frame.end());
        }
    }

    Store store{":memory:", "assets/Services"};
    const AccountId self = store.Accounts().SignIn(Login).value();
    const AccountId other = store.Accounts().SignIn("other\n0f8fad5b-d9cb-469f-a165-70867728950e").value();
    const std::string session = store.Accounts().OpenSession(self);
    const std::vector<Engine::Bytes> calls = Calls(self, other);

    PlayerWorld players{store, 1};
    std::vector<Engine::Bytes> messages;  // as JSON
    std::vector<Engine::Bytes> frames;    // as sent over the network
};

void TryBackend(World& world, FuzzedDataProvider& data) {
    BackendClient client(world.store);
    if (data.ConsumeBool()) client.Answer(Call("HandshakeRemoteService", "handshake", world.session));
    while (data.remaining_bytes() > 0) {
        const Engine::Bytes message = DamagedMessage(world.calls, data);
        Rpc::Protobuf::RpcRequest request;
        if (!request.ParseFromArray(message.data(), int(message.size()))) continue;
        const Rpc::Protobuf::RpcResponse response = client.Answer(request);
        if (response.id() != request.id() || response.has_result() == response.has_error()) __builtin_trap();
        if (response.error().code() == InternalError) __builtin_trap();
    }
}

void TryPlayers(World& world, FuzzedDataProvider& data) {
    PlayerClient client(world.players, data.ConsumeBool() ? world.self : world.other);
    while (data.remaining_bytes() > 0) {
        Json message;
        if (data.ConsumeIntegralInRange(0, 3) == 0) {
            message = Fudge("token", 1).GetFromGame(Engine::AsText(DamagedMessage(world.frames, data)));
        } else {
            try {
                message = Json::Parse(Engine::AsText(DamagedMessage(world.messages, data)));
            } catch (const Engine::JsonError&) {
            }
        }
        if (!message.IsMap()) continue;
        try {
            Json(client.Answer(message.AsMap())).WriteAscii();
        } catch (const BadMessage&) {
        }
        for (const auto player : world.players.pushQueue.TakeListeners()) {
            Json(world.players.pushQueue.Take(player)).WriteAscii();
        }
    }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, size_t size) {
    Engine::Journal::SetEnabled(false);
    Engine::Journal::TakeErrors();
    static auto world = std::make_unique<World>();
    static int count = 0;
    if (++count % 5000 == 0) world = std::make_unique<World>();

    FuzzedDataProvider data(bytes, size);
    (data.ConsumeBool() ? TryBackend : TryPlayers)(*world, data);
    return 0;
}
