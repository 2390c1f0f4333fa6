#pragma once

#include "realtime/Server.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/room/RoomOperations.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {

/// A game beside a room server of its own.
class RoomTest : public GameTest {
  protected:
    static constexpr const char* Version = "test";

    /// Runs frames until the task has ended; raises its error.
    void Finish(const AnyTask& task) {
        ASSERT_TRUE(RunUntil([&] { return task.IsCompleted(); })) << "the task does not end";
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

    void EnterRoom(const std::string& name) {
        Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
        Finish(RoomOperations::CreateRoom(name, {.maxPlayers = 4}, {}, {}));
    }

    Realtime::Server server{{.port = 0}};
};

}  // namespace Vornhelm::Tarnwick
