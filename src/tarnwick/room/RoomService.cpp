#include "tarnwick/room/RoomService.h"

#include "engine/scene/World.h"
#include "tarnwick/core/LogException.h"
#include "tarnwick/room/RoomCallbackDispatch.h"

namespace Vornhelm::Tarnwick {
namespace {

/// Ends with its world, so that a test can start with a new one.
class Connection {
  public:
    explicit Connection(World& world) {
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
OrderedMap<std::string, Ref<SceneObject>>& RoomService::PrefabCache() {
    return World::Current().System<Connection>().prefabs;
}

}  // namespace Vornhelm::Tarnwick
