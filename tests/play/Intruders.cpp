// Tries to keep others from playing, in many ways at once, as modified clients could:
//
//     intruders SERVICES HOME NETWORKS COUNT
//
// The services and the attackers run on this machine. The attackers come from the addresses HOME.201,
// HOME.202 and so on, one for each network. From each address, COUNT connections go to the room service,
// COUNT to the player service, and half as many to the backend. Runs until it is killed.

#include <cstdio>
#include <memory>

#include "engine/runtime/Text.h"
#include "realtime/RoomIntruders.h"
#include "servers/backend/Intruders.h"
#include "servers/players/Intruders.h"

using Realtime::Testing::RoomIntruders;

/// Returns what the master client of a match creates for all players, by mode.
static std::map<std::string, std::vector<Realtime::Wire::Instantiation>> SharedObjects() {
    using Names = std::vector<const char*>;
    constexpr std::uint8_t bomb = 100;  // a weapon's id
    std::map<std::string, std::vector<Realtime::Wire::Instantiation>> objects;
    for (const auto& [mode, own] :
         std::map<std::string, Names>{{"Deathmatch", {}},
                                      {"Defuse", {"BombManager", "WeaponDropManager"}},
                                      {"ArmsRace", {"ArmsRaceRpcHelper"}}}) {
        Names names{"GameRpcHelper", "NextLevelVoteRpcHelper", "RadarManager", "ChatManager"};
        names.insert(names.end(), own.begin(), own.end());
        for (const std::string name : names) {
            Realtime::List data;
            if (name == "WeaponDropManager") data.push_back(bomb);
            auto& made = objects[mode];
            made.push_back({.view = int(made.size()) + 1, .name = name, .data = Encode(data)});
        }
    }
    return objects;
}

int main(int count, char** words) {
    if (count != 5) {
        std::fputs("usage: intruders SERVICES HOME NETWORKS COUNT\n", stderr);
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
        inRooms.push_back(
            std::make_unique<RoomIntruders>(RoomIntruders::Settings{.from = from,
                                                                    .server = services,
                                                                    .count = connections,
                                                                    .version = VERSION,
                                                                    .objects = SharedObjects()}));
        atService.push_back(std::make_unique<Servers::Intruders>(
            Servers::Intruders::Settings{.from = from, .server = services, .count = connections}));
        // Only half, because each has a thread of its own, and many systems let a program open only 1024
        // files.
        atBackend.push_back(std::make_unique<Servers::BackendIntruders>(
            Servers::BackendIntruders::Settings{.from = from, .server = services, .count = connections / 2}));
    }
    // Gives the attackers time to connect before the players do.
    std::this_thread::sleep_for(std::chrono::seconds(10));
    std::puts("The attackers are there.");
    std::fflush(stdout);
    for (;;) std::this_thread::sleep_for(std::chrono::hours(1));
}
