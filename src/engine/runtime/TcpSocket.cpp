#include "engine/runtime/TcpSocket.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <system_error>

#include "engine/runtime/TaskScheduler.h"

namespace Engine {

bool IsThisMachine(std::string_view host) {
    const bool isAddress = host.find_first_not_of("0123456789.") == host.npos;  // not 127.example.org
    return (isAddress && host.starts_with("127.")) || host == "localhost" || host == "::1";
}

namespace {

using Clock = std::chrono::steady_clock;

std::string SystemText(int error) {
    return std::generic_category().message(error);
}

/// Waits until the connection is established. Returns the system's error, or 0.
int WaitForConnection(int handle, Clock::time_point end, const CancellationToken& token) {
    while (true) {
        token.ThrowIfCancelled();
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now()).count();
        if (left <= 0) return ETIMEDOUT;
        pollfd descriptor{handle, POLLOUT, 0};
        const int ready = poll(&descriptor, 1, int(std::min<long>(left, 50)));
        if (ready < 0 && errno != EINTR) return errno;
        if (ready <= 0) continue;
        int error = 0;
        socklen_t size = sizeof(error);
        getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &size);
        return error;
    }
}

using Addresses = std::shared_ptr<addrinfo>;

Addresses Resolve(const std::string& host, int port, int flags) {
    addrinfo hints{};
    hints.ai_family = AF_INET;  // our services only use IPv4, but a name may have IPv6 addresses
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = flags;
    addrinfo* addresses = nullptr;
    if (const int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &addresses)) {
        throw SocketError("cannot find " + host + ": " + gai_strerror(error));
    }
    return Addresses(addresses, freeaddrinfo);
}

/// Uses a worker thread: without a network, the system may block for half a minute and can't be interrupted.
Addresses Resolve(const std::string& host, int port, Clock::time_point end, const CancellationToken& token) {
    const Task<Addresses> search = RunOnPool([host, port] { return Resolve(host, port, 0); });
    while (!search.Wait(std::chrono::milliseconds(50))) {
        token.ThrowIfCancelled();
        if (Clock::now() >= end) throw SocketTimeoutError("cannot find " + host + " in time");
    }
    return search.GetResult();
}

}  // namespace

std::unique_ptr<TcpSocket> TcpSocket::Connect(const std::string& host, int port,
                                              std::chrono::milliseconds limit,
                                              const CancellationToken& token) {
    const std::string name = host + ":" + std::to_string(port);
    const auto end = Clock::now() + limit;
    const Addresses addresses = Resolve(host, port, end, token);
    const int handle = socket(addresses->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_TCP);
    if (handle < 0) throw SocketError("cannot open a socket: " + SystemText(errno));
    auto connection = std::make_unique<TcpSocket>(handle);

    int error = connect(handle, addresses->ai_addr, addresses->ai_addrlen) == 0 ? 0 : errno;
    if (error == EINPROGRESS) error = WaitForConnection(handle, end, token);
    if (error == ETIMEDOUT) throw SocketTimeoutError(name + " does not answer");
    if (error) throw SocketError(name + " cannot be reached: " + SystemText(error));

    fcntl(handle, F_SETFL, fcntl(handle, F_GETFL) & ~O_NONBLOCK);
    return connection;
}

TcpSocket::TcpSocket(int handle) : _handle(handle) {
    const int yes = 1;
    setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof(yes));
}

TcpSocket::~TcpSocket() {
    close(_handle);
}

size_t TcpSocket::Read(void* target, size_t size) {
    while (true) {
        const ssize_t count = recv(_handle, target, size, 0);
        if (count > 0) return size_t(count);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) throw SocketTimeoutError("no data arrived in time");
        if (count < 0) Fail("reading");
        _isConnected = false;
        return 0;
    }
}

void TcpSocket::Write(const void* source, size_t size) {
    const char* next = static_cast<const char*>(source);
    while (size > 0) {
        const ssize_t count = send(_handle, next, size, MSG_NOSIGNAL);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0 && errno == EAGAIN) throw SocketTimeoutError("the peer accepts no more data");
        if (count < 0) Fail("writing");
        next += count;
        size -= size_t(count);
    }
}

bool TcpSocket::IsWritable() const {
    pollfd descriptor{_handle, POLLOUT, 0};
    return poll(&descriptor, 1, 0) == 1 && descriptor.revents == POLLOUT;
}

void TcpSocket::SetTimeLimit(std::chrono::milliseconds limit) {
    SetLimit(SO_RCVTIMEO, limit);
    SetLimit(SO_SNDTIMEO, limit);
}

void TcpSocket::SetWriteTimeLimit(std::chrono::milliseconds limit) {
    SetLimit(SO_SNDTIMEO, limit);
}

void TcpSocket::SetLimit(int option, std::chrono::milliseconds limit) {
    const timeval time{limit.count() / 1000, limit.count() % 1000 * 1000};
    setsockopt(_handle, SOL_SOCKET, option, &time, sizeof(time));
}

std::string TcpSocket::PeerAddress() const {
    sockaddr_storage address{};
    socklen_t size = sizeof(address);
    char text[NI_MAXHOST] = "";
    if (getpeername(_handle, reinterpret_cast<sockaddr*>(&address), &size) == 0) {
        getnameinfo(reinterpret_cast<sockaddr*>(&address), size, text, sizeof(text), nullptr, 0,
                    NI_NUMERICHOST);
    }
    return text;
}

void TcpSocket::Close() {
    // The handle is only freed with the object: another thread may be using it right now.
    _isConnected = false;
    shutdown(_handle, SHUT_RDWR);
}

void TcpSocket::Fail(const char* what) {
    const int error = errno;
    _isConnected = false;
    throw SocketError(std::string(what) + " failed: " + SystemText(error));
}

TcpListener::TcpListener(const std::string& host, int port) {
    const Addresses addresses = Resolve(host, port, AI_PASSIVE);
    _handle = socket(addresses->ai_family, SOCK_STREAM | SOCK_CLOEXEC, IPPROTO_TCP);
    const int yes = 1;
    setsockopt(_handle, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    sockaddr_storage address{};
    socklen_t size = sizeof(address);
    if (_handle < 0 || bind(_handle, addresses->ai_addr, addresses->ai_addrlen) != 0 ||
        listen(_handle, SOMAXCONN) != 0 ||
        getsockname(_handle, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        const int error = errno;
        if (_handle >= 0) close(_handle);
        throw SocketError("cannot listen at " + host + ":" + std::to_string(port) + ": " + SystemText(error));
    }
    _port = ntohs(address.ss_family == AF_INET6 ? reinterpret_cast<sockaddr_in6&>(address).sin6_port
                                                : reinterpret_cast<sockaddr_in&>(address).sin_port);
}

TcpListener::~TcpListener() {
    close(_handle);
}

std::unique_ptr<TcpSocket> TcpListener::Accept() {
    while (_isOpen) {
        const int handle = accept4(_handle, nullptr, nullptr, SOCK_CLOEXEC);
        if (handle >= 0) return std::make_unique<TcpSocket>(handle);
        if (!_isOpen) break;
        // Out of handles, or the client has already gone: the next attempt may succeed.
        if (errno == EMFILE || errno == ENFILE || errno == ENOBUFS || errno == ENOMEM) usleep(50'000);
        if (errno == EBADF || errno == EINVAL) break;
    }
    return nullptr;
}

void TcpListener::Close() {
    _isOpen = false;
    shutdown(_handle, SHUT_RDWR);
}

}  // namespace Engine
