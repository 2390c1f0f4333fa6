#pragma once

#include <deque>

#include "realtime/Server.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/room/RoomOperations.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {

/// Another player of the room, without a game around him: he can do what the game never would.
struct Guest : Realtime::ObjectPool {
    struct Object : Realtime::View {
        Realtime::List said, heard;  // the next items of its stream and the last ones that came
        void OnWriteStream(Realtime::List& values, const Realtime::MessageInfo&) override { values = said; }
        void OnReadStream(const Realtime::List& values, const Realtime::MessageInfo&) override {
            heard = values;
        }
    };

    Guest() { client.SetObjectPool(this); }
    Realtime::View* Instantiate(const std::string&, const Vector3&, const Quaternion&) override {
        return object.ViewId() == 0 ? &object : &others.emplace_back();
    }
    void Destroy(Realtime::View&) override {}

    Object object;
    std::deque<Object> others;
    Realtime::Client client;
};

/// A game beside a room server of its own. The base is GameTest, or UiTest for screens.
template <class Base>
class RoomTestOn : public Base {
  protected:
    static constexpr const char* Version = "test";

    /// Runs frames until the task has ended; raises its error.
    void Finish(const AnyTask& task) {
        ASSERT_TRUE(this->RunUntil([&] { return task.IsCompleted(); })) << "the task does not end";
        task.Wait();
    }
    /// The short name of the error that the task ends in; empty after a success.
    std::string FailureOf(const AnyTask& task) {
        try {
            Finish(task);
            return "";
        } catch (const Error& error) {
            return error.TypeName();
        }
    }

    void EnterRoom(const std::string& name, uint8_t maxPlayers = 4) {
        Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
        Finish(RoomOperations::CreateRoom(name, {.maxPlayers = maxPlayers}, {}, {}));
    }
    /// Brings the guest into the game's room.
    void LetIn(Guest& guest) {
        guest.client.Connect("127.0.0.1", server.Port(), "", Version);
        ASSERT_TRUE(PlayUntil(guest, [&] { return guest.client.IsConnected(); }));
        guest.client.JoinRoom(RoomService::CurrentRoom().name);
        const size_t before = RoomService::Players().size();
        ASSERT_TRUE(PlayUntil(
            guest, [&] { return guest.client.InRoom() && RoomService::Players().size() > before; }));
    }
    /// Runs frames of the game and of its guest.
    bool PlayUntil(Guest& guest, const std::function<bool()>& condition) {
        return this->RunUntil([&] { return guest.client.Update(), condition(); });
    }

    Realtime::Server server{{.port = 0}};
};
using RoomTest = RoomTestOn<GameTest>;

}  // namespace Vornhelm::Tarnwick
