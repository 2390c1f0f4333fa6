#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>

#include <string>

namespace Servers {

/// Returns the socket address for an IPv4 address, such as "127.0.0.2", and a port.
inline sockaddr_in AddressOf(const std::string& host, int port) {
    return {.sin_family = AF_INET,
            .sin_port = htons(std::uint16_t(port)),
            .sin_addr = {inet_addr(host.c_str())},
            .sin_zero = {}};
}

/// Connects from one address to another and returns the system socket, which the caller closes. Unless
/// `waits` is set, the socket may still be connecting.
inline int OpenFrom(const std::string& from, const std::string& server, int port, bool waits) {
    const sockaddr_in home = AddressOf(from, 0), service = AddressOf(server, port);
    const int handle = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | (waits ? 0 : SOCK_NONBLOCK), 0);
    bind(handle, reinterpret_cast<const sockaddr*>(&home), sizeof(home));
    connect(handle, reinterpret_cast<const sockaddr*>(&service), sizeof(service));
    return handle;
}

}  // namespace Servers
