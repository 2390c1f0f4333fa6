#pragma once

#include <memory>

#include "Simulation.h"

namespace Realtime::Testing {

/// One player for tests: a client with its link, an object pool that knows every name but "unknown", and
/// a record of all that happened.
class TestPlayer : ObjectPool {
  public:
    struct Object : View {
        std::string name;
        TestPlayer* player = nullptr;
        std::vector<std::string> calls;   // "method [arguments] sender", as far as all players must agree
        std::vector<MessageInfo> infos;   // of these calls
        std::vector<std::int32_t> items;  // received stream items
        std::int32_t written = 0;
        std::function<Engine::Bytes(std::int32_t)> draw;  // what comes along with the item of this number
        std::vector<Engine::Bytes> drawn;                 // what has come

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
    /// The parameters of the last callback of this kind; fails when there was none.
    const List& Last(RoomCallbackKind kind) const;

    Object* Make(const std::string& name, const List& data = {}, std::uint8_t group = 0);
    Object* MakeForRoom(const std::string& name, const List& data = {});
    Object* Find(std::int32_t view) { return static_cast<Object*>(client.FindView(view)); }

    /// Tables, players and objects as text: equal texts, equal rooms.
    std::string State() const;

    Simulation::Line* line = nullptr;  // with a simulation only
    Client client;
    std::vector<std::pair<RoomCallbackKind, List>> callbacks;
    /// Called with each callback, after it was recorded.
    std::function<void(RoomCallbackKind)> react;
    /// Called with the arguments of each call that runs here.
    std::function<void(const List&)> heard;
    /// All calls on each view id, also of objects that are gone.
    std::map<std::int32_t, std::vector<std::string>> callLog;
    std::uint64_t lastCallAt = 0;  // server time of the last call that ran here
    int objectsOut = 0;

  private:
    View* Instantiate(const std::string& name, const Engine::Vector3&, const Engine::Quaternion&) override;
    void Destroy(View& view) override;

    std::vector<std::unique_ptr<Object>> _objects;
    std::vector<Object*> _free;
};

/// Lets time pass for players, who update in every step.
void Play(Simulation& simulation, std::initializer_list<TestPlayer*> players, int ms);
/// Runs until the condition holds; fails after 20 s.
void PlayUntil(Simulation& simulation, std::initializer_list<TestPlayer*> players,
               const std::function<bool()>& condition);

/// Connected and in no room.
void Connect(Simulation& simulation, TestPlayer& player);
/// In the room "room", which is created when it does not exist. Returning is possible for 25 s.
void Gather(Simulation& simulation, std::initializer_list<TestPlayer*> players);

}  // namespace Realtime::Testing
