#include "tarnwick/room/RoomService.h"

#include "engine/scene/World.h"
#include "tarnwick/game/PlayerProps.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/room/RoomCallbackDispatch.h"

namespace Vornhelm::Tarnwick {
namespace {

/// Ends with its world, so that a test can start with a new one.
class Connection {
  public:
    explicit Connection(World& world) {
        std::vector<Realtime::Key> unsent = Player::PlayerPropertyKeys::UnsentKeys();
        unsent.push_back(Game::PlayerProps::DamageKey);
        client.SetUnsentKeys(unsent);
        client.SetCallbackHandler(&RoomCallbackDispatch::Dispatch);
        world.AddWork(World::Stage::Messages, [this] { client.Update(); });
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
    if (!room) throw InvalidOperationError("the player is in no room");
    return *room;
}
const RoomPlayers& RoomService::Players() {
    static const RoomPlayers& nobody = *new RoomPlayers;
    const Realtime::Room* const room = Client().CurrentRoom();
    return room ? room->players : nobody;
}

OrderedMap<std::string, Ref<SceneObject>>& RoomService::PrefabCache() {
    return World::Current().System<Connection>().prefabs;
}

}  // namespace Vornhelm::Tarnwick
