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
        int calls = 0;               // on it that the server has put in order, his own included
        void OnWriteStream(Realtime::List& values, const Realtime::MessageInfo&) override { values = said; }
        void OnReadStream(const Realtime::List& values, const Realtime::MessageInfo&) override {
            heard = values;
        }
        void OnCall(const std::string&, const Realtime::List&, const Realtime::MessageInfo&) override {
            calls++;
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
    /// Until the game has heard all that the guest has said so far.
    void Listen(Guest& guest) { WaitForWords(guest, guest.client, RoomService::Client()); }
    /// Until the guest has heard all that the game has said so far; the server knows it as well then.
    void LetHear(Guest& guest) { WaitForWords(guest, RoomService::Client(), guest.client); }

    Realtime::Server server{{.port = 0}};

  private:
    /// Messages arrive in their order: a mark comes last.
    void WaitForWords(Guest& guest, Realtime::Client& speaker, const Realtime::Client& listener) {
        const int32_t number = speaker.LocalPlayer()->ActorNumber();
        speaker.SetPlayerProperties(speaker.LocalPlayer(), {{"mark", int32_t(++_marks)}});
        ASSERT_TRUE(PlayUntil(guest, [&] {
            const Realtime::PlayerRef copy = listener.FindPlayer(number);
            return copy && copy->Properties()->Get("mark", 0) == _marks;
        }));
    }

    int _marks = 0;
};
using RoomTest = RoomTestOn<GameTest>;

}  // namespace Vornhelm::Tarnwick
