#pragma once

#include <deque>

#include "realtime/Server.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/room/RoomOperations.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {

/// The client of another player in the room, without a game: it can do what the game never would.
struct Guest : Realtime::ObjectPool {
    struct Object : Realtime::View {
        Realtime::List said, heard;  // the next items of its stream, and the last ones received
        int calls = 0;               // calls on it that have arrived, including the guest's own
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

/// Call this in every frame: it sends something five times a second. The server replaces a master client that
/// is silent for some seconds, and on a busy machine, a test can take that long.
inline void KeepTalking(Realtime::Client& client) {
    if (!client.InRoom()) return;
    const auto time = std::chrono::steady_clock::now().time_since_epoch();
    const auto word = int32_t(time / std::chrono::milliseconds(200));
    const Realtime::PlayerRef& player = client.LocalPlayer();
    if (player->Properties()->Get("word", 0) != word) client.SetPlayerProperties(player, {{"word", word}});
}

/// A game with a room server of its own. The base is GameTest, or UiTest for screens.
template <class Base>
class RoomTestOn : public Base {
  protected:
    static constexpr const char* Version = "test";

    /// Runs frames until the task has ended. Throws its error.
    void Finish(const AnyTask& task) {
        ASSERT_TRUE(this->RunUntil([&] { return task.IsCompleted(); })) << "the task does not end";
        task.Wait();
    }
    /// Returns the short name of the error with which the task ends, or an empty text if it succeeds.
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
    /// Lets the guest enter the game's room.
    void LetIn(Guest& guest) {
        guest.client.Connect("127.0.0.1", server.Port(), "", Version);
        ASSERT_TRUE(PlayUntil(guest, [&] { return guest.client.IsConnected(); }));
        guest.client.JoinRoom(RoomService::CurrentRoom().name);
        const size_t before = RoomService::Players().size();
        ASSERT_TRUE(PlayUntil(
            guest, [&] { return guest.client.InRoom() && RoomService::Players().size() > before; }));
    }
    /// Runs frames of the game and of its guest until the condition is true.
    bool PlayUntil(Guest& guest, const std::function<bool()>& condition) {
        return this->RunUntil([&] { return guest.client.Update(), condition(); });
    }
    /// Waits until the game has received all events that the guest has sent so far.
    void ReceiveFrom(Guest& guest) { WaitForMark(guest, guest.client, RoomService::Client()); }
    /// Waits until the guest, and so the server, has received all events that the game has sent so far.
    void DeliverTo(Guest& guest) { WaitForMark(guest, RoomService::Client(), guest.client); }

    Realtime::Server server{{.port = 0}};

  private:
    /// Events arrive in order, so a mark that is sent last also arrives last.
    void WaitForMark(Guest& guest, Realtime::Client& speaker, const Realtime::Client& listener) {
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
