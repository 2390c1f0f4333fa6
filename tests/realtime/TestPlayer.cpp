#include "TestPlayer.h"

#include <gtest/gtest.h>

#include "engine/runtime/Text.h"

namespace Realtime::Testing {

void TestPlayer::Object::OnInstantiated(const MessageInfo& info) {
    EXPECT_EQ(info.view, this);
    EXPECT_NE(ViewId(), 0);
    EXPECT_TRUE(InstantiationData());
}

void TestPlayer::Object::OnCall(const std::string& method, const List& arguments, const MessageInfo& info) {
    calls.push_back(method + " " + ToText(Value(arguments)) + " by " +
                    std::to_string(info.senderActorNumber) + (info.senderWasMaster ? " as master" : "") +
                    " at " + std::to_string(info.timestamp));
    infos.push_back(info);
    player->callLog[ViewId()].push_back(calls.back());
    player->lastCallAt = std::max(player->lastCallAt, info.timestamp);
    if (player->heard) player->heard(arguments);
}

TestPlayer::TestPlayer(std::unique_ptr<Link> link, const std::string& userId)
    : line(dynamic_cast<Simulation::Line*>(link.get())), client(std::move(link)) {
    client.SetUserId(userId);
    client.SetNickName("Player " + userId);
    client.SetObjectPool(this);
    client.SetCallbackHandler([this](RoomCallbackKind kind, const List& parameters) {
        callbacks.emplace_back(kind, parameters);
        if (onCallback) onCallback(kind);
    });
}

int TestPlayer::Count(RoomCallbackKind kind) const {
    return int(std::ranges::count(callbacks, kind, &std::pair<RoomCallbackKind, List>::first));
}

const List& TestPlayer::Last(RoomCallbackKind kind) const {
    for (auto callback = callbacks.rbegin(); callback != callbacks.rend(); ++callback) {
        if (callback->first == kind) return callback->second;
    }
    throw Engine::InvalidOperationError("there was no callback " + std::to_string(int(kind)));
}

View* TestPlayer::Instantiate(const std::string& name, const Engine::Vector3&, const Engine::Quaternion&) {
    if (name == "unknown") return nullptr;
    if (_free.empty()) _free.push_back(_objects.emplace_back(std::make_unique<Object>()).get());
    Object* object = _free.back();
    _free.pop_back();
    object->name = name;
    object->player = this;
    object->calls.clear();
    object->infos.clear();
    object->items.clear();
    object->drawn.clear();
    object->draw = {};
    ++objectsInUse;
    return object;
}

void TestPlayer::Destroy(View& view) {
    EXPECT_NE(view.ViewId(), 0) << "the object lost its id before it was returned to the pool";
    _free.push_back(static_cast<Object*>(&view));
    --objectsInUse;
}

TestPlayer::Object* TestPlayer::Make(const std::string& name, const List& data, std::uint8_t group) {
    return static_cast<Object*>(client.Instantiate(name, {1, 2, 3}, {}, group, data));
}

TestPlayer::Object* TestPlayer::MakeForRoom(const std::string& name, const List& data) {
    return static_cast<Object*>(client.InstantiateRoomObject(name, {}, {}, 0, data));
}

std::string TestPlayer::State() const {
    const Room* room = client.CurrentRoom();
    if (!room) return "no room";
    const auto sorted = [](const Table& table) {
        std::map<std::string, std::string> entries;
        for (const auto& [key, value] : table) entries[ToText(key)] = ToText(value);
        std::string text;
        for (const auto& [key, value] : entries) text += " " + key + "=" + value;
        return text + "\n";
    };
    std::string text = "room" + sorted(*room->properties);
    const PlayerRef master = client.Master();
    text += "master " + (master ? std::to_string(master->ActorNumber()) : "none") + "\n";
    text += "expected " + Engine::Join(room->expectedUsers, ",") + "\n";
    for (const PlayerRef& player : room->players) {
        text += std::to_string(player->ActorNumber()) + " " + player->Name() + " " + player->UserId() +
                (player->IsInactive() ? " away" : "") + sorted(*player->Properties());
    }
    std::map<std::int32_t, std::string> objects;
    for (const auto& object : _objects) {
        if (object->ViewId() != 0) {
            objects[object->ViewId()] = object->name + " " + ToText(Value(object->InstantiationData()));
        }
    }
    for (const auto& [id, object] : objects) text += "view " + std::to_string(id) + " " + object + "\n";
    return text;
}

void Play(Simulation& simulation, std::initializer_list<TestPlayer*> players, int ms) {
    simulation.Run(ms, [&] {
        for (TestPlayer* player : players) player->client.Update();
    });
}

void PlayUntil(Simulation& simulation, std::initializer_list<TestPlayer*> players,
               const std::function<bool()>& condition) {
    for (int ms = 0; ms < 20000; ms += 10) {
        if (condition()) return;
        Play(simulation, players, 10);
    }
    throw Engine::InvalidOperationError("the condition that the test waits for was never met");
}

void Connect(Simulation& simulation, TestPlayer& player) {
    ASSERT_TRUE(player->ConnectUsingSettings("1"));
    PlayUntil(simulation, {&player}, [&] { return player.Has(RoomCallbackKind::MasterServerConnected); });
}

void Gather(Simulation& simulation, std::initializer_list<TestPlayer*> players) {
    RoomOptions options;
    options.playerTimeToLive = 25000;
    for (TestPlayer* player : players) {
        if (!player->client.IsConnected()) Connect(simulation, *player);
        ASSERT_TRUE(player->client.JoinOrCreateRoom("room", options, {}));
        PlayUntil(simulation, players, [&] { return player->client.InRoom(); });
    }
    Play(simulation, players, 2 * (simulation.network.delay + simulation.network.jitter) + 20);
}

}  // namespace Realtime::Testing
