#include "engine/system/WebSocketClient.h"

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/runtime/Guid.h"

namespace Engine {
namespace {

using namespace std::chrono_literals;
namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using PlainStream = beast::websocket::stream<tcp::socket>;
using SecureStream = beast::websocket::stream<beast::ssl_stream<tcp::socket>>;

/// A service for one client, on a separate thread. The test defines what it does.
class Service {
  public:
    explicit Service(std::function<void(tcp::socket)> serve)
        : _acceptor(_context, {asio::ip::make_address("127.0.0.1"), 0}), _thread([this, serve] {
              try {
                  serve(_acceptor.accept());
              } catch (const boost::system::system_error&) {
                  // the client has disconnected, as some tests intend
              }
          }) {}
    ~Service() {
        shutdown(_acceptor.native_handle(), SHUT_RDWR);  // the client may have given up before connecting
        _thread.join();
    }

    std::string Address(const std::string& scheme = "ws", const std::string& host = "127.0.0.1") const {
        return scheme + "://" + host + ":" + std::to_string(_acceptor.local_endpoint().port()) + "/";
    }

    /// Accepts the websocket before it calls the test's function.
    static std::function<void(tcp::socket)> Talk(std::function<void(PlainStream&)> talk) {
        return [talk](tcp::socket socket) {
            PlainStream stream(std::move(socket));
            stream.accept();
            talk(stream);
        };
    }

  private:
    asio::io_context _context;
    tcp::acceptor _acceptor;
    std::thread _thread;
};

std::string Read(PlainStream& stream) {
    beast::flat_buffer buffer;
    stream.read(buffer);
    return beast::buffers_to_string(buffer.data());
}

TEST(WebSocketClientTest, SendsAndReceivesInOrder) {
    Service service(Service::Talk([](PlainStream& stream) {
        for (int i = 0; i < 3; i++) stream.write(asio::buffer(Read(stream) + "!"));
        beast::flat_buffer buffer;
        EXPECT_THROW(stream.read(buffer), boost::system::system_error);
        EXPECT_EQ(stream.reason().code, 1000);
    }));
    WebSocketClient client;
    EXPECT_EQ(client.GetState(), WebSocketClient::State::Unconnected);
    client.OpenAsync(service.Address()).Wait();
    EXPECT_TRUE(client.IsOpen());
    const Task<> sent[] = {client.SendAsync("one"), client.SendAsync("two"), client.SendAsync("three")};
    for (const char* text : {"one!", "two!", "three!"}) {
        const auto received = client.ReceiveAsync().GetResult();
        EXPECT_EQ(received.text, text);
        EXPECT_TRUE(received.endsFrame);
    }
    for (const Task<>& task : sent) task.Wait();
    client.CloseAsync().Wait();
    EXPECT_FALSE(client.IsOpen());
    EXPECT_THROW(client.SendAsync("late").Wait(), WebSocketError);
}

TEST(WebSocketClientTest, ReturnsLongFramesInPieces) {
    const std::string text = std::string(200'000, 'a') + std::string(100'000, 'b');
    Service service(Service::Talk([&](PlainStream& stream) {
        stream.write(asio::buffer(text));
        stream.write(asio::buffer(std::string("next")));
        stream.close(beast::websocket::close_code::going_away);
    }));
    WebSocketClient client;
    client.OpenAsync(service.Address()).Wait();
    std::string whole;
    std::vector<size_t> sizes;
    while (true) {
        const auto piece = client.ReceiveAsync(128'000).GetResult();
        whole += piece.text;
        sizes.push_back(piece.text.size());
        if (piece.endsFrame) break;
    }
    EXPECT_EQ(sizes, (std::vector<size_t>{128'000, 128'000, 44'000}));
    EXPECT_TRUE(whole == text);
    EXPECT_EQ(client.ReceiveAsync().GetResult().text, "next");
    EXPECT_TRUE(client.ReceiveAsync().GetResult().isClose);
    EXPECT_FALSE(client.IsOpen());
}

TEST(WebSocketClientTest, UnreadDataBeyondTheLimitIsNotLost) {
    constexpr int count = 40;
    std::atomic<int> written = 0;
    Service service(Service::Talk([&](PlainStream& stream) {
        for (; written < count; ++written) {
            stream.write(asio::buffer(std::string(1 << 20, char('A' + written))));
        }
        stream.close(beast::websocket::close_code::normal);
    }));
    WebSocketClient client;
    client.OpenAsync(service.Address()).Wait();
    for (int before = -1; before != written;) {
        before = written;
        std::this_thread::sleep_for(100ms);
    }
    EXPECT_LT(written, count) << "the client reads without a limit";
    for (int i = 0; i < count; i++) {
        const auto frame = client.ReceiveAsync(2 << 20).GetResult();
        ASSERT_EQ(frame.text.size(), 1u << 20);
        ASSERT_EQ(frame.text[0], char('A' + i));
    }
    EXPECT_TRUE(client.ReceiveAsync().GetResult().isClose);
}

TEST(WebSocketClientTest, AnswersPingsWhileTheGameIsBusy) {
    Service service(Service::Talk([](PlainStream& stream) {
        bool isAnswered = false;
        stream.control_callback([&](beast::websocket::frame_type type, beast::string_view text) {
            isAnswered = isAnswered || (type == beast::websocket::frame_type::pong && text == "there?");
        });
        stream.ping("there?");
        beast::flat_buffer buffer;
        while (!isAnswered) stream.read_some(buffer, 100);
        stream.write(asio::buffer(std::string("good")));
    }));
    WebSocketClient client;
    client.OpenAsync(service.Address()).Wait();
    std::this_thread::sleep_for(100ms);  // nothing is receiving
    client.SendAsync("wakes the service's read").Wait();
    EXPECT_EQ(client.ReceiveAsync().GetResult().text, "good");
}

TEST(WebSocketClientTest, ALostConnectionFailsPendingTasks) {
    std::atomic<bool> leaves = false;
    Service service(Service::Talk([&](PlainStream&) {
        while (!leaves) std::this_thread::sleep_for(1ms);
    }));
    WebSocketClient client;
    client.OpenAsync(service.Address()).Wait();
    const auto receiving = client.ReceiveAsync();
    EXPECT_THROW(client.ReceiveAsync().Wait(), InvalidOperationError);
    EXPECT_FALSE(receiving.IsCompleted());
    leaves = true;
    EXPECT_THROW(receiving.Wait(), WebSocketError);
    EXPECT_FALSE(client.IsOpen());
    EXPECT_THROW(client.ReceiveAsync().Wait(), WebSocketError);
}

TEST(WebSocketClientTest, GivesUpOnASilentService) {
    std::atomic<bool> ends = false;
    const auto wait = [&] {
        while (!ends) std::this_thread::sleep_for(1ms);
    };
    Service mute([&](tcp::socket) { wait(); });
    Service silent(Service::Talk([&](PlainStream&) { wait(); }));
    WebSocketClient first({.opening = 100ms}), second({.silence = 100ms});
    EXPECT_THROW(first.OpenAsync(mute.Address()).Wait(), WebSocketError);
    second.OpenAsync(silent.Address()).Wait();
    EXPECT_THROW(second.ReceiveAsync().Wait(), WebSocketError);
    ends = true;
}

TEST(WebSocketClientTest, StaysOpenWhileNothingIsSent) {
    const auto staysOpen = [](std::chrono::milliseconds silence) {
        Service service(Service::Talk([](PlainStream& stream) { EXPECT_EQ(Read(stream), "still there"); }));
        WebSocketClient client({.silence = silence});
        client.OpenAsync(service.Address()).Wait();
        const auto receiving = client.ReceiveAsync();
        std::this_thread::sleep_for(5 * silence);
        try {
            client.SendAsync("still there").Wait();
        } catch (const WebSocketError&) {
            return false;
        }
        EXPECT_THROW(receiving.Wait(), WebSocketError);
        return true;
    };
    // On a busy machine the service may answer a ping too late.
    EXPECT_TRUE(staysOpen(200ms) || staysOpen(1s) || staysOpen(5s));
}

TEST(WebSocketClientTest, FailsToOpenInvalidAddresses) {
    for (const std::string& address : {std::string("http://127.0.0.1/"), std::string("ws://no such host")}) {
        WebSocketClient client;
        EXPECT_THROW(client.OpenAsync(address).Wait(), Error) << address;
        EXPECT_FALSE(client.IsOpen());
    }
}

/// Makes the certificate look as it does to a device whose clock is a month ahead.
void MoveIntoThePast(const std::string& certificateFile, const std::string& keyFile) {
    constexpr long day = 24 * 60 * 60;
    const auto open = [](const std::string& file, const char* mode) {
        return std::unique_ptr<BIO, decltype(&BIO_free)>(BIO_new_file(file.c_str(), mode), BIO_free);
    };
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(
        PEM_read_bio_X509(open(certificateFile, "r").get(), nullptr, nullptr, nullptr), X509_free);
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
        PEM_read_bio_PrivateKey(open(keyFile, "r").get(), nullptr, nullptr, nullptr), EVP_PKEY_free);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -30 * day);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), -28 * day);
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    PEM_write_bio_X509(open(certificateFile, "w").get(), certificate.get());
}

TEST(WebSocketClientTest, TrustsOnlyHostsWithAValidCertificate) {
    const std::string folder = (std::filesystem::temp_directory_path() / NewGuid()).string();
    std::filesystem::create_directories(folder);
    const std::string command =
        "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=game -addext "
        "subjectAltName=DNS:localhost -keyout " +
        folder + "/key -out " + folder + "/certificate 2>/dev/null";
    ASSERT_EQ(std::system(command.c_str()), 0);

    const auto serve = [&](tcp::socket socket) {
        asio::ssl::context context(asio::ssl::context::tls_server);
        context.use_certificate_file(folder + "/certificate", asio::ssl::context::pem);
        context.use_private_key_file(folder + "/key", asio::ssl::context::pem);
        SecureStream stream(std::move(socket), context);
        stream.next_layer().handshake(asio::ssl::stream_base::server);
        stream.accept();
        stream.write(asio::buffer(std::string("secret")));
        beast::flat_buffer buffer;
        stream.read(buffer);
    };
    {
        Service service(serve);
        WebSocketClient client;
        EXPECT_THROW(client.OpenAsync(service.Address("wss", "localhost")).Wait(), CertificateError)
            << "a self-signed certificate was accepted";
    }
    setenv("SSL_CERT_FILE", (folder + "/certificate").c_str(), 1);
    {
        Service service(serve);
        WebSocketClient client;
        EXPECT_THROW(client.OpenAsync(service.Address("wss", "127.0.0.1")).Wait(), CertificateError)
            << "a certificate for another host was accepted";
    }
    {
        Service service(serve);
        WebSocketClient client;
        client.OpenAsync(service.Address("wss", "localhost")).Wait();
        EXPECT_EQ(client.ReceiveAsync().GetResult().text, "secret");
        EXPECT_FALSE(client.HostTime()) << "it has a time that the host did not send";
    }
    MoveIntoThePast(folder + "/certificate", folder + "/key");
    {
        Service service(serve);
        WebSocketClient client;
        EXPECT_THROW(client.OpenAsync(service.Address("wss", "localhost")).Wait(), CertificateDateError);
    }
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Engine
