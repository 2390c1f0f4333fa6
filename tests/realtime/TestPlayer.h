#pragma once

#include <memory>

#include "Simulation.h"

namespace Realtime::Testing {

/// A player for tests: a client with its link, an object pool that knows every name except "unknown", and
/// records of callbacks, calls and stream items.
class TestPlayer : ObjectPool {
  public:
    struct Object : View {
        std::string name;
        TestPlayer* player = nullptr;
        std::vector<std::string> calls;   // "method [arguments] by sender at time", the same for all players
        std::vector<MessageInfo> infos;   // of these calls
        std::vector<std::int32_t> items;  // the numbers of the received stream items
        std::int32_t written = 0;
        std::function<Engine::Bytes(std::int32_t)> draw;  // the data sent with the item of this number
        std::vector<Engine::Bytes> drawn;                 // the received data

        void OnInstantiated(const MessageInfo& info) override;
        void OnCall(const std::string& method, const List& arguments, const MessageInfo& info) override;
        void OnWriteStream(List& values, const MessageInfo&) override {
            values = {++written};
            if (draw) values.emplace_back(draw(written));
        }
        void OnReadStream(const List& values, const MessageInfo&) override {
            items.push_back(values.at(0).As<std::int32_t>());
            if (values.size() > 1) drawn.push_back(values[1].As<Engine::Bytes>());
        }
    };

    TestPlayer(std::unique_ptr<Link> link, const std::string& userId);
    TestPlayer(Simulation& simulation, const std::string& userId)
        : TestPlayer(std::make_unique<Simulation::Line>(simulation), userId) {}

    Client* operator->() { return &client; }

    bool Has(RoomCallbackKind kind) const { return Count(kind) > 0; }
    int Count(RoomCallbackKind kind) const;
    /// Returns the parameters of the last callback of this kind. Throws if there was none.
    const List& Last(RoomCallbackKind kind) const;

    Object* Make(const std::string& name, const List& data = {}, std::uint8_t group = 0);
    Object* MakeForRoom(const std::string& name, const List& data = {});
    Object* Find(std::int32_t view) { return static_cast<Object*>(client.FindView(view)); }

    /// Returns the room's state as this client sees it, as text, for comparison with other clients.
    std::string State() const;

    Simulation::Line* line = nullptr;  // null without a simulation
    Client client;
    std::vector<std::pair<RoomCallbackKind, List>> callbacks;
    /// Called for each callback, after it has been recorded.
    std::function<void(RoomCallbackKind)> onCallback;
    /// Called with the arguments of each call that runs here.
    std::function<void(const List&)> heard;
    /// All calls on each view id, including those on destroyed objects.
    std::map<std::int32_t, std::vector<std::string>> callLog;
    std::uint64_t lastCallAt = 0;  // server time of the last call that ran here
    int objectsInUse = 0;

  private:
    View* Instantiate(const std::string& name, const Engine::Vector3&, const Engine::Quaternion&) override;
    void Destroy(View& view) override;

    std::vector<std::unique_ptr<Object>> _objects;
    std::vector<Object*> _free;
};

/// Lets time pass while the players update in every step.
void Play(Simulation& simulation, std::initializer_list<TestPlayer*> players, int ms);
/// Runs until the condition is true. Throws after 20 s.
void PlayUntil(Simulation& simulation, std::initializer_list<TestPlayer*> players,
               const std::function<bool()>& condition);

/// Connects the player, who is then in no room.
void Connect(Simulation& simulation, TestPlayer& player);
/// Lets all players enter the room "room", which is created if necessary. They can reconnect to it for 25 s.
void Gather(Simulation& simulation, std::initializer_list<TestPlayer*> players);

}  // namespace Realtime::Testing
