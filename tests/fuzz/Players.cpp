#include "Damage.h"
#include "engine/runtime/Journal.h"
#include "servers/players/PlayerClient.h"
#include "tarnwick/service/protocol/Fudge.h"

/// Damaged and hostile messages for the players' service. Each is answered or dropped as a bad one.
///
///     build/check/tests/players-fuzz -max_total_time=600

using namespace Servers;
using Engine::Json;
using Engine::JsonList;
using Engine::JsonMap;
using Vornhelm::Tarnwick::Fudge;

namespace {

struct World {
    World() {
        world.isInRoom = [](const std::string&, AccountId) { return true; };
        for (const AccountId player : {self, other}) {
            world.Enter(player);
            world.CreateLobby(player);
        }
        const std::string id = std::to_string(other);
        const std::string lobby = world.lobbies.Of(other)->id;
        const Json item = store.Items().Of(self)[0].id;
        for (const JsonMap& message : std::vector<JsonMap>{
                 {{"kind", "search"}, {"query", "Player"}, {"page", 0}, {"size", 10}},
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
                 {{"kind", "exchange"}}}) {
            const std::string text = Json(message).Write();
            messages.emplace_back(text.begin(), text.end());
            const std::string frame = Fudge("token", 1).Encode(message);
            frames.emplace_back(frame.begin(), frame.end());
        }
    }

    Store store{":memory:", "assets/Services"};
    const AccountId self = store.Accounts().SignIn("a\n0f8fad5b-d9cb-469f-a165-70867728950e").value();
    const AccountId other = store.Accounts().SignIn("b\n0f8fad5b-d9cb-469f-a165-70867728950e").value();
    PlayerWorld world{store};
    std::vector<Engine::Bytes> messages;  // as JSON
    std::vector<Engine::Bytes> frames;    // as they travel
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, size_t size) {
    Engine::Journal::SetEnabled(false);
    Engine::Journal::TakeErrors();
    static auto world = std::make_unique<World>();
    static int count = 0;
    if (++count % 5000 == 0) world = std::make_unique<World>();

    FuzzedDataProvider data(bytes, size);
    PlayerClient client(world->world, data.ConsumeBool() ? world->self : world->other);
    while (data.remaining_bytes() > 0) {
        Json message;
        if (data.ConsumeIntegralInRange(0, 3) == 0) {
            message = Fudge("token", 1).GetFromGame(Engine::AsText(Damage(world->frames, data)));
        } else {
            try {
                message = Json::Parse(Engine::AsText(Damage(world->messages, data)));
            } catch (const Engine::JsonError&) {
            }
        }
        if (!message.IsMap()) continue;
        try {
            Json(client.Answer(message.AsMap())).WriteAscii();
        } catch (const BadMessage&) {
        }
        for (const auto& [player, news] : world->world.news.Take()) Json(news).WriteAscii();
    }
    return 0;
}
