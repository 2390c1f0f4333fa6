// Does what changed clients can do to keep others from playing, all at once:
//
//     intruders SERVICES HOME NETWORKS COUNT
//
// The services and the intruders belong to this machine. These come from HOME.201, HOME.202 and so on, with
// so many connections of each to the rooms and to the players' service, and half as many to the backend. It
// runs until it is killed.

#include <cstdio>
#include <memory>

#include "engine/runtime/Text.h"
#include "realtime/RoomIntruders.h"
#include "servers/backend/Intruders.h"
#include "servers/players/Intruders.h"

int main(int count, char** words) {
    using Realtime::Testing::RoomIntruders;
    if (count != 5) {
        std::fputs("four words are needed\n", stderr);
        return 1;
    }
    const std::string services = words[1], home = words[2];
    const int networks = Engine::TryParse<int>(words[3]).value();
    const int connections = Engine::TryParse<int>(words[4]).value();
    std::vector<std::unique_ptr<RoomIntruders>> inRooms;
    std::vector<std::unique_ptr<Servers::Intruders>> atService;
    std::vector<std::unique_ptr<Servers::BackendIntruders>> atBackend;
    for (int i = 0; i < networks; ++i) {
        const std::string from = home + "." + std::to_string(201 + i);
        inRooms.push_back(std::make_unique<RoomIntruders>(RoomIntruders::Settings{
            .from = from, .server = services, .count = connections, .version = VERSION}));
        atService.push_back(std::make_unique<Servers::Intruders>(
            Servers::Intruders::Settings{.from = from, .server = services, .count = connections}));
        // Each has a thread of its own, and many systems let a program open 1024 files.
        atBackend.push_back(std::make_unique<Servers::BackendIntruders>(
            Servers::BackendIntruders::Settings{.from = from, .server = services, .count = connections / 2}));
    }
    // Then they have had time to be there first.
    std::this_thread::sleep_for(std::chrono::seconds(10));
    std::puts("They are there.");
    std::fflush(stdout);
    for (;;) std::this_thread::sleep_for(std::chrono::hours(1));
}
