#include "engine/system/Download.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/runtime/TcpSocket.h"
#include "engine/runtime/Text.h"

namespace Engine {
namespace {

/// Answers each request with the next text.
class WebServer {
  public:
    explicit WebServer(std::vector<std::string> answers)
        : _listener("127.0.0.1", 0), _thread([this, answers] {
              for (const std::string& answer : answers) {
                  const auto client = _listener.Accept();
                  std::string request;
                  char letter;
                  while (!request.ends_with("\r\n\r\n") && client->Read(&letter, 1) == 1) request += letter;
                  client->Write(answer.data(), answer.size());
              }
          }) {}
    ~WebServer() { _thread.join(); }
    std::string Address() const { return Format("http://127.0.0.1:{0}/file", _listener.Port()); }

  private:
    TcpListener _listener;
    std::thread _thread;
};

std::string Answer(const std::string& status, const std::string& content, const std::string& headers = "") {
    return Format("HTTP/1.1 {0}\r\nConnection: close\r\nContent-Length: {1}\r\n{2}\r\n{3}", status,
                  content.size(), headers, content);
}

TEST(DownloadTest, DownloadsTextAndBytes) {
    const std::string content("a\0b\r\n\xff", 6);
    const WebServer server({Answer("302 Found", "", "Location: /other\r\n"), Answer("200 OK", content),
                            Answer("200 OK", content)});
    EXPECT_EQ(DownloadText(server.Address()), content);
    EXPECT_EQ(AsText(DownloadData(server.Address())), content);
}

TEST(DownloadTest, FailuresThrow) {
    const WebServer server({Answer("404 Not Found", "no"), Answer("200 OK", std::string(101, 'a')),
                            Answer("302 Found", "", "Location: file:///etc/hostname\r\n")});
    EXPECT_THROW(DownloadText(server.Address()), DownloadError);
    EXPECT_THROW(DownloadText(server.Address(), 100), DownloadError)
        << "a file that is too large was downloaded";
    EXPECT_THROW(DownloadText(server.Address()), DownloadError) << "a redirect to a local file was followed";
    EXPECT_THROW(DownloadText("file:///etc/hostname"), DownloadError);
    EXPECT_THROW(DownloadText("http://127.0.0.1:1/"), DownloadError) << "a missing server was not reported";
}

}  // namespace
}  // namespace Engine
