#include "realtime/sharing/Gate.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <linux/filter.h>
#include <sys/socket.h>
#include <unistd.h>

using Realtime::Gate;

namespace {

/// A system socket with an address of this machine.
class Socket {
  public:
    explicit Socket(int handle) : _handle(handle) {}
    Socket(int type, const char* address) : _handle(socket(AF_INET, type | SOCK_CLOEXEC, 0)) {
        const sockaddr_in place = {
            .sin_family = AF_INET, .sin_port = 0, .sin_addr = {inet_addr(address)}, .sin_zero = {}};
        EXPECT_EQ(bind(_handle, reinterpret_cast<const sockaddr*>(&place), sizeof(place)), 0);
    }
    Socket(const Socket&) = delete;
    ~Socket() { close(_handle); }

    int Handle() const { return _handle; }
    void Connect(const Socket& server, bool waits = true) const {
        sockaddr_in place{};
        socklen_t size = sizeof(place);
        getsockname(server._handle, reinterpret_cast<sockaddr*>(&place), &size);
        const timeval none{0, waits ? 0 : 1};  // an unanswered attempt continues in the background
        setsockopt(_handle, SOL_SOCKET, SO_SNDTIMEO, &none, sizeof(none));
        connect(_handle, reinterpret_cast<const sockaddr*>(&place), sizeof(place));
    }
    void Send(const std::string& text) const { send(_handle, text.data(), text.size(), MSG_NOSIGNAL); }
    std::string Receive() const {
        char bytes[16];
        const ssize_t count = recv(_handle, bytes, sizeof(bytes), 0);
        return {bytes, size_t(std::max<ssize_t>(count, 0))};
    }
    /// Takes the next connection. Returns the address that it comes from.
    std::string Accept() const {
        sockaddr_in from{};
        socklen_t size = sizeof(from);
        const Socket taken(accept(_handle, reinterpret_cast<sockaddr*>(&from), &size));
        return inet_ntoa(from.sin_addr);
    }

  private:
    int _handle;
};

/// Exceeds the limit by more than is tolerated, even if the machine is busy in between.
void RefuseOften(Gate& gate, const char* network) {
    for (int i = 0; i < 500; ++i) EXPECT_FALSE(gate.Admits(network));
}

/// Repeats the attempt until one is fast enough: the gate opens by itself after a second.
template <class Attempt>
void WithinASecond(Attempt attempt) {
    using Clock = std::chrono::steady_clock;
    for (int i = 0; i < 20; ++i) {
        const auto start = Clock::now();
        const std::string result = attempt();
        if (Clock::now() - start > std::chrono::milliseconds(900)) continue;
        EXPECT_EQ(result, "");
        return;
    }
    GTEST_SKIP() << "this machine is too busy";
}

}  // namespace

TEST(Gate, BlocksNewConnectionsOfANetworkForAWhile) {
    sock_filter take{BPF_RET | BPF_K, 0, 0, 0x7FFFFFFF};
    const sock_fprog program{1, &take};
    const Socket tried(SOCK_STREAM, "127.0.0.1");
    if (setsockopt(tried.Handle(), SOL_SOCKET, SO_ATTACH_FILTER, &program, sizeof(program)) != 0) {
        GTEST_SKIP() << "on this system, only root can attach a filter to a TCP socket";
    }
    WithinASecond([]() -> std::string {
        const Socket server(SOCK_STREAM, "127.0.0.1");
        listen(server.Handle(), 8);
        const Socket present(SOCK_STREAM, "127.0.0.2");
        present.Connect(server);
        const Socket accepted(accept(server.Handle(), nullptr, nullptr));

        Gate gate(server.Handle(), Gate::Kind::Stream, 0);
        RefuseOften(gate, "127.0.0.2");
        const Socket intruder(SOCK_STREAM, "127.0.0.2"), other(SOCK_STREAM, "127.0.0.3");
        intruder.Connect(server, false);
        other.Connect(server);
        if (server.Accept() != "127.0.0.3") return "the gate was open";
        present.Send("x");
        return accepted.Receive() == "x" ? "" : "the existing connection was lost";
    });
}

TEST(Gate, OpensAgainByItself) {
    const Socket server(SOCK_STREAM, "127.0.0.1");
    listen(server.Handle(), 8);
    Gate gate(server.Handle(), Gate::Kind::Stream, 0);
    RefuseOften(gate, "127.0.0.2");
    const Socket client(SOCK_STREAM, "127.0.0.2");
    client.Connect(server);
    EXPECT_EQ(server.Accept(), "127.0.0.2");
}

TEST(Gate, OnlyBlocksRoomClientsThatHaveNoConnectionYet) {
    WithinASecond([]() -> std::string {
        const Socket server(SOCK_DGRAM, "127.0.0.1"), client(SOCK_DGRAM, "127.0.0.2");
        Gate gate(server.Handle(), Gate::Kind::Rooms, 0);
        RefuseOften(gate, "127.0.0.2");
        client.Connect(server);
        client.Send(
            "\x8F\xFF"
            "attempt");
        client.Send(
            "\x80\x01"
            "message");
        return server.Receive() ==
                       "\x80\x01"
                       "message"
                   ? ""
                   : "the wrong datagram arrived";
    });
}
