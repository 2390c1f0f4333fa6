#include "servers/players/WebSocketServer.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <deque>

#include "engine/runtime/TcpSocket.h"
#include "engine/system/WebSocketClient.h"

namespace Servers {
namespace {

class Echo : public WebSocketServer::Handler {
  public:
    Echo() { server.Start(); }
    ~Echo() override { server.Stop(); }
    void OnOpened(int64_t, const std::string&, const std::string&) override {}
    void OnText(int64_t client, std::string text) override { server.Send(client, std::move(text)); }
    void OnClosed(int64_t) override {}

    WebSocketServer server{{.certificate = {}, .key = {}, .files = {{"/folder", "/"}}, .maxClients = 150},
                           *this};
};

/// A client that connects and sends nothing.
class SilentGuest {
  public:
    SilentGuest(const char* from, int port) {
        sockaddr_in address{
            .sin_family = AF_INET, .sin_port = 0, .sin_addr = {inet_addr(from)}, .sin_zero = {}};
        EXPECT_EQ(bind(_handle, reinterpret_cast<sockaddr*>(&address), sizeof(address)), 0);
        address = {.sin_family = AF_INET,
                   .sin_port = htons(std::uint16_t(port)),
                   .sin_addr = {inet_addr("127.0.0.1")},
                   .sin_zero = {}};
        EXPECT_EQ(connect(_handle, reinterpret_cast<sockaddr*>(&address), sizeof(address)), 0);
    }
    ~SilentGuest() { close(_handle); }
    SilentGuest(const SilentGuest&) = delete;

  private:
    const int _handle = socket(AF_INET, SOCK_STREAM, 0);
};

}  // namespace

TEST(WebSocketServer, OneMachineCannotKeepOthersOut) {
    Echo echo;
    std::deque<SilentGuest> guests;
    for (int i = 0; i < 400; ++i) guests.emplace_back("127.0.0.2", echo.server.Port());
    for (int i = 0; i < 40; ++i) {
        Engine::WebSocketClient player;
        player.OpenAsync("ws://127.0.0.1:" + std::to_string(echo.server.Port()) + "/").Wait();
        player.SendAsync("hello").Wait();
        EXPECT_EQ(player.ReceiveAsync().GetResult().text, "hello");
    }
}

TEST(WebSocketServer, SendsTheTime) {
    Echo echo;
    Engine::WebSocketClient player;
    player.OpenAsync("ws://127.0.0.1:" + std::to_string(echo.server.Port()) + "/").Wait();
    EXPECT_NEAR(double(player.HostTime().value_or(0)), double(std::time(nullptr)), 60);
}

TEST(WebSocketServer, KeepsServingWhenAFileCannotBeRead) {
    Echo echo;
    for (int i = 0; i < 2; ++i) {
        const auto browser =
            Engine::TcpSocket::Connect("127.0.0.1", echo.server.Port(), std::chrono::seconds(30));
        const std::string request = "GET /folder HTTP/1.1\r\nHost: localhost\r\n\r\n";
        browser->Write(request.data(), request.size());
        std::string answer(12, 0);
        answer.resize(browser->Read(answer.data(), answer.size()));
        EXPECT_EQ(answer, "HTTP/1.1 404");
    }
}

}  // namespace Servers
