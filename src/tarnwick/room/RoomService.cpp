#include "tarnwick/room/RoomService.h"

#include "engine/scene/World.h"
#include "tarnwick/room/RoomCallbackDispatch.h"

namespace Vornhelm::Tarnwick {
namespace {

std::vector<Realtime::Key>& UnsentKeys() {
    static auto& keys = *new std::vector<Realtime::Key>;
    return keys;
}

/// Destroyed with its world, so that a test can start with a new one.
class Connection {
  public:
    explicit Connection(World& world) {
        client.SetUnsentKeys(UnsentKeys());
        client.SetCallbackHandler(&RoomCallbackDispatch::Dispatch);
        world.AddWork(World::Stage::Messages, [this] { client.Receive(); });
        world.AddWork(World::Stage::Layout, [this] { client.Send(); });  // when everything has moved
    }

    Realtime::Client client;
    OrderedMap<std::string, Ref<SceneObject>> prefabs;
};

}  // namespace

Realtime::Client& RoomService::Client() {
    return World::Current().System<Connection>().client;
}
const Realtime::Room& RoomService::CurrentRoom() {
    const Realtime::Room* const room = Client().CurrentRoom();
    if (!room) throw InvalidOperationError("the player is not in a room");
    return *room;
}
const RoomPlayers& RoomService::Players() {
    static const RoomPlayers& nobody = *new RoomPlayers;
    const Realtime::Room* const room = Client().CurrentRoom();
    return room ? room->players : nobody;
}

bool RoomService::AddUnsentKeys(const std::vector<Realtime::Key>& keys) {
    UnsentKeys().insert(UnsentKeys().end(), keys.begin(), keys.end());
    return true;
}

OrderedMap<std::string, Ref<SceneObject>>& RoomService::PrefabCache() {
    return World::Current().System<Connection>().prefabs;
}

}  // namespace Vornhelm::Tarnwick
