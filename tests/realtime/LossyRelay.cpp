#include "LossyRelay.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

namespace Realtime::Testing {

namespace {

std::uint64_t Now() {
    const auto time = std::chrono::steady_clock::now().time_since_epoch();
    return std::uint64_t(std::chrono::duration_cast<std::chrono::milliseconds>(time).count());
}

sockaddr_in AddressOf(const std::string& host, std::uint16_t port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    if (inet_pton(AF_INET, host.c_str(), &address.sin_addr) != 1) {
        throw Engine::ArgumentError(host + " is not an address");
    }
    return address;
}

}  // namespace

LossyRelay::LossyRelay(size_t clients, NetworkConditions network, const std::string& host, std::uint16_t port)
    : _network(network), _lines(clients) {
    for (Line& line : _lines) {
        line.front = socket(AF_INET, SOCK_DGRAM, 0);
        line.back = socket(AF_INET, SOCK_DGRAM, 0);
        sockaddr_in address = AddressOf(host, port);
        socklen_t size = sizeof(address);
        if (bind(line.front, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
            getsockname(line.front, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
            throw Engine::InvalidOperationError("the relay cannot open a port");
        }
        line.port = ntohs(address.sin_port);
    }
}

LossyRelay::~LossyRelay() {
    _isEnding = true;
    if (_thread.joinable()) _thread.join();
    for (const Line& line : _lines) {
        close(line.front);
        close(line.back);
    }
}

void LossyRelay::Start(std::uint16_t serverPort, const std::string& serverHost) {
    const sockaddr_in address = AddressOf(serverHost, serverPort);
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(&address);
    _server.assign(bytes, bytes + sizeof(address));
    for (const Line& line : _lines) Connect(line);
    _thread = std::thread(&LossyRelay::Serve, this);
}

void LossyRelay::Connect(const Line& line) {
    const int fresh = socket(AF_INET, SOCK_DGRAM, 0);
    if (connect(fresh, reinterpret_cast<const sockaddr*>(_server.data()), socklen_t(_server.size())) != 0) {
        throw Engine::InvalidOperationError("the relay cannot reach the server");
    }
    dup2(fresh, line.back);  // the same descriptor, with a new port
    close(fresh);
}

void LossyRelay::EndConnection(size_t index) {
    std::erase_if(_underway, [&](const auto& entry) {
        const Datagram& datagram = entry.second;
        if (datagram.line != index) return false;
        if (datagram.toServer) Pass(datagram);  // the client's last messages
        return true;
    });
    Connect(_lines[index]);
}

void LossyRelay::Serve() {
    std::vector<pollfd> sources;
    for (const Line& line : _lines) {
        sources.push_back({line.front, POLLIN, 0});
        sources.push_back({line.back, POLLIN, 0});
    }
    while (!_isEnding) {
        poll(sources.data(), sources.size(), 1);
        for (size_t i = 0; i < sources.size(); ++i) {
            if (sources[i].revents != 0) Take(i / 2, i % 2 == 0);
        }
        for (; !_underway.empty() && _underway.begin()->first <= Now(); _underway.erase(_underway.begin())) {
            Pass(_underway.begin()->second);
        }
    }
}

void LossyRelay::Take(size_t index, bool fromClient) {
    Line& line = _lines[index];
    std::uint8_t buffer[4096];
    sockaddr_in sender{};
    socklen_t size = sizeof(sender);
    // Waiting data may have disappeared with its connection.
    const ssize_t length = recvfrom(fromClient ? line.front : line.back, buffer, sizeof(buffer), MSG_DONTWAIT,
                                    reinterpret_cast<sockaddr*>(&sender), &size);
    if (length <= 0) return;
    if (fromClient) {
        const auto* address = reinterpret_cast<const std::uint8_t*>(&sender);
        const std::vector<std::uint8_t> client(address, address + size);
        if (!line.client.empty() && line.client != client) EndConnection(index);
        line.client = client;
    }
    ++_taken;
    if (_isUnplugged[index] || std::uniform_real_distribution()(_random) < _network.loss) {
        ++_dropped;
        return;
    }
    const int travel =
        _network.delay + std::uniform_int_distribution(-_network.jitter, _network.jitter)(_random);
    _underway.emplace(Now() + std::uint64_t(travel), Datagram{index, fromClient, {buffer, buffer + length}});
}

void LossyRelay::Pass(const Datagram& datagram) {
    const Line& line = _lines[datagram.line];
    if (datagram.toServer) {
        send(line.back, datagram.bytes.data(), datagram.bytes.size(), 0);
    } else {
        sendto(line.front, datagram.bytes.data(), datagram.bytes.size(), 0,
               reinterpret_cast<const sockaddr*>(line.client.data()), socklen_t(line.client.size()));
    }
}

}  // namespace Realtime::Testing
