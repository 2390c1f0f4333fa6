#include "realtime/network/Ping.h"

#include <enet/enet.h>

#include <chrono>
#include <random>

#include "engine/runtime/ThreadPool.h"

namespace Realtime {

namespace {

/// How a ping starts. Its first byte marks a compressed datagram, which nobody sends here: it is never taken
/// for one of a connection.
constexpr std::string_view mark = "PING";
constexpr size_t maxSize = 32;
constexpr enet_uint32 answerLimit = 1000;  // ms

int Measure(const std::string& address, std::uint16_t port) {
    using Clock = std::chrono::steady_clock;
    ENetAddress server;
    if (enet_address_set_host(&server, address.c_str()) != 0) return -1;
    server.port = port;
    const ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    if (socket == ENET_SOCKET_NULL) return -1;

    const std::string question = std::string(mark) + std::to_string(std::random_device()());
    char answer[maxSize];
    ENetBuffer out{const_cast<char*>(question.data()), question.size()};
    ENetBuffer in{answer, sizeof(answer)};
    const auto start = Clock::now();
    int result = -1;
    enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
    if (enet_socket_send(socket, &server, &out, 1) > 0 &&
        enet_socket_wait(socket, &condition, answerLimit) == 0 && (condition & ENET_SOCKET_WAIT_RECEIVE)) {
        const int size = enet_socket_receive(socket, &server, &in, 1);
        const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start);
        if (size > 0 && question == std::string_view(answer, size_t(size))) result = int(time.count());
    }
    enet_socket_destroy(socket);
    return result;
}

}  // namespace

Ping::Ping(const std::string& address, std::uint16_t port) {
    Engine::ThreadPool::Queue([result = _milliseconds, address, port] { *result = Measure(address, port); });
}

bool Ping::Answer(_ENetHost& host) {
    const std::string_view data(reinterpret_cast<const char*>(host.receivedData), host.receivedDataLength);
    if (data.size() > maxSize || !data.starts_with(mark)) return false;
    // Two servers would answer each other for ever.
    if (host.receivedAddress.port == host.address.port) return true;
    ENetBuffer buffer{host.receivedData, host.receivedDataLength};
    enet_socket_send(host.socket, &host.receivedAddress, &buffer, 1);
    return true;
}

}  // namespace Realtime
