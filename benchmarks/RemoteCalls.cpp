#include <thread>

#include "Measure.h"
#include "engine/runtime/TcpSocket.h"
#include "tarnwick/backend/client/remote/PlayerRemoteService.h"
#include "tarnwick/backend/rpc/RpcConnection.h"

namespace {

using Engine::TcpSocket;
using namespace Vornhelm;

void ReadAll(TcpSocket& socket, char* target, size_t size) {
    while (size > 0) {
        const size_t count = socket.Read(target, size);
        if (count == 0) throw Engine::SocketError("closed");
        target += count;
        size -= count;
    }
}

constexpr size_t IdSize = 36;

/// Answers each remote call with an empty result, and knows just enough of the protocol to do so.
class EchoServer {
  public:
    EchoServer()
        : _thread([this] {
              while (const auto client = _listener.Accept()) {
                  try {
                      while (true) Answer(*client);
                  } catch (const Engine::SocketError&) {
                  }
              }
          }) {}
    ~EchoServer() {
        _listener.Close();
        _thread.join();
    }
    int Port() const { return _listener.Port(); }

  private:
    static void Answer(TcpSocket& client) {
        char request[256];
        ReadAll(client, request, 4);
        ReadAll(client, request + 4, size_t(request[3]));
        std::string response = {0, 0, 0, 42, 0x0A, 40, 0x0A, IdSize};
        response.append(request + 6, IdSize) += {0x1A, 0};
        client.Write(response.data(), response.size());
    }

    Engine::TcpListener _listener{"127.0.0.1", 0};
    std::thread _thread;
};

const Measure call("remote call and response", [] {
    EchoServer server;
    const auto measureBare = [&] {
        const auto socket = TcpSocket::Connect("127.0.0.1", server.Port(), std::chrono::seconds(1));
        const std::string names = std::string("\x12\x13PlayerRemoteService\x1A\x0FsetOnlineStatus");
        std::string request = {0, 0, 0, char(2 + IdSize + names.size()), 0x0A, IdSize};
        request += std::string(IdSize, 'x') + names;
        return Microseconds([&] {
            char response[46];
            socket->Write(request.data(), request.size());
            ReadAll(*socket, response, sizeof(response));
        });
    };
    const auto measureCall = [&] {
        const auto connection = std::make_shared<RpcSupport::RpcConnection>();
        connection->Connect("127.0.0.1", server.Port());
        const Brannic::PlayerRemoteService service(connection);
        const double time = Microseconds([&] { service.SetOnlineStatus(); });
        connection->Disconnect();
        return time;
    };
    // The response wakes one more thread, which alone makes the call take 50 % longer.
    Result result{.value = 1e12, .unit = "us", .yardstick = 1e12, .limit = 2.5};
    // A connection's threads stay on their processors, and some pairs of processors wake each other slowly.
    for (int round = 0; round < 10; round++) {
        result.yardstick = std::min(result.yardstick, measureBare());
        result.value = std::min(result.value, measureCall());
    }
    return result;
});

}  // namespace
