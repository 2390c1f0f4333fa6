#pragma once

#include <unistd.h>

#include <atomic>
#include <chrono>
#include <deque>
#include <string>
#include <thread>
#include <vector>

#include "servers/OutsideSocket.h"

namespace Servers {

/// Does something a number of times per second, on a thread of its own, for as long as this object lives.
class Flood {
  public:
    template <class Act>
    Flood(int perSecond, Act act)
        : _thread([this, perSecond, act]() mutable {
              const auto start = std::chrono::steady_clock::now();
              for (long done = 0; !_isEnding; std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
                  // Make up for at most 50 ms that a busy machine has lost.
                  const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
                  const long due = long(passed.count() * perSecond);
                  done = std::max(done, due - perSecond / 20);
                  for (; done < due && !_isEnding; ++done, ++_done) act();
              }
          }) {}
    ~Flood() {
        _isEnding = true;
        _thread.join();
    }
    Flood(const Flood&) = delete;

    int Done() const { return _done; }

  private:
    std::atomic<bool> _isEnding = false;
    std::atomic<int> _done = 0;
    std::thread _thread;
};

/// Opens a connection to a TCP port at each call, and sends nothing but greetings. Keeps up to `most`
/// connections open.
class TcpConnector {
  public:
    TcpConnector(std::string from, int port, std::string greeting, size_t most)
        : _from(std::move(from)), _port(port), _greeting(std::move(greeting)), _most(most) {}
    ~TcpConnector() {
        for (const int handle : _handles) close(handle);
    }

    void operator()() {
        if (_handles.size() >= _most) {
            send(_handles.front(), _greeting.data(), _greeting.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
            close(_handles.front());
            _handles.pop_front();
        }
        _handles.push_back(OpenFrom(_from, "127.0.0.1", _port, false));
        if (_handles.size() > 1) {  // the previous connection should be established by now
            send(*(_handles.end() - 2), _greeting.data(), _greeting.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
        }
    }

  private:
    std::string _from;
    int _port;
    std::string _greeting;
    size_t _most;
    std::deque<int> _handles;
};

/// Sends one of the datagrams at each call, in turn.
class DatagramSender {
  public:
    DatagramSender(const std::string& from, int port, std::vector<std::string> datagrams)
        : _handle(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)), _datagrams(std::move(datagrams)) {
        const sockaddr_in home = AddressOf(from, 0), service = AddressOf("127.0.0.1", port);
        bind(_handle, reinterpret_cast<const sockaddr*>(&home), sizeof(home));
        connect(_handle, reinterpret_cast<const sockaddr*>(&service), sizeof(service));
    }
    void operator()() {
        const std::string& next = _datagrams[_next++ % _datagrams.size()];
        send(_handle, next.data(), next.size(), MSG_DONTWAIT);
    }

  private:
    int _handle;
    std::vector<std::string> _datagrams;
    size_t _next = 0;
};

}  // namespace Servers
