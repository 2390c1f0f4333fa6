#include "realtime/network/Host.h"

#include <enet/time.h>
#include <gtest/gtest.h>

namespace Realtime {
namespace {

TEST(HostTest, ConnectionsSurviveAChangeOfTheWallClock) {
    Host server("127.0.0.1", 0, 1), client;
    std::vector<ENetEventType> events;  // of both hosts
    const auto serve = [&](size_t count) {
        for (int i = 0; i < 1000 && events.size() < count; i++) {
            for (Host* const host : {&client, &server}) {
                host->Wait(5);
                for (ENetEvent event; host->Next(event);) {
                    events.push_back(event.type);
                    if (event.packet) enet_packet_destroy(event.packet);
                }
            }
        }
    };
    const ENetAddress address = server->address;
    ENetPeer* const peer = enet_host_connect(client.Get(), &address, 2, 0);
    serve(2);
    const Engine::Bytes message{1};
    enet_peer_send(peer, 0, Host::MakePacket(message, Channel::Ordered));
    client.Flush();
    enet_time_set(enet_time_get() + 3'600'000);
    serve(3);
    EXPECT_EQ(events,
              (std::vector{ENET_EVENT_TYPE_CONNECT, ENET_EVENT_TYPE_CONNECT, ENET_EVENT_TYPE_RECEIVE}));
}

}  // namespace
}  // namespace Realtime
