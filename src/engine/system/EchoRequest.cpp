#include "engine/system/EchoRequest.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

#include "engine/runtime/Guid.h"
#include "engine/runtime/ThreadPool.h"

namespace Engine {
namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::milliseconds Limit{2000};

/// Returns the milliseconds until the same text comes back, or -1 if it does not.
int Measure(int handle) {
    const std::string sent = (std::string(EchoRequest::Mark) + NewGuid()).substr(0, EchoRequest::MaxSize);
    const auto start = Clock::now();
    if (send(handle, sent.data(), sent.size(), MSG_NOSIGNAL) < 0) return -1;
    while (true) {
        const auto passed = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start);
        pollfd waiting{handle, POLLIN, 0};
        if (passed >= Limit || poll(&waiting, 1, int((Limit - passed).count())) <= 0) return -1;
        char received[64];
        const ssize_t size = recv(handle, received, sizeof received, 0);
        if (size < 0) return -1;  // nothing listens there
        if (sent == std::string_view(received, size_t(size))) {
            return int(std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count());
        }
    }
}

int Ask(const std::string& host, int port) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_DGRAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) return -1;
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> address(found, freeaddrinfo);
    const int handle = socket(address->ai_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (handle < 0) return -1;
    const int result = connect(handle, address->ai_addr, address->ai_addrlen) == 0 ? Measure(handle) : -1;
    close(handle);
    return result;
}

}  // namespace

EchoRequest::EchoRequest(const std::string& host, int port) {
    ThreadPool::Queue([result = _result, host, port] { *result = Ask(host, port); });
}

}  // namespace Engine
