#pragma once

#include <chrono>
#include <ctime>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <system_error>

namespace boost::asio {
class io_context;
namespace ssl {
class context;
}
}  // namespace boost::asio

namespace Engine {

/// One end of a websocket, over TCP or over TLS over TCP: for WebSocketClient and for servers.
///
/// The library behind it is all templates, which take minutes to compile together with the sanitizers. They
/// are instantiated in WebSocketStream.cpp, once for both ends and for both kinds of connection; nobody else
/// includes them. Operations return at once and call back on the thread of the context. The object has to
/// live until then.
class WebSocketStream {
  public:
    using Done = std::function<void(std::error_code)>;

    /// Does a piece of work later, on the same thread.
    using Runner = std::function<void(std::function<void()> work)>;

    /// Encrypted, if there is a context for that. With a runner, all that costs time goes through it in small
    /// pieces: a server can then choose whose turn it is.
    WebSocketStream(boost::asio::io_context& network, boost::asio::ssl::context* encryption,
                    Runner runner = {});
    ~WebSocketStream();

    // --- Opening it as a client ---

    /// Finds the host, goes to its first address that answers, checks its certificate if the connection is
    /// encrypted, and shakes hands.
    void Open(std::string host, std::string port, std::string path, Done done);
    /// What time it was there when it shook hands, in seconds since 1970; none when it has not said so.
    std::optional<std::time_t> HostTime() const;
    /// Why opening an encrypted connection has failed, if that was the host's certificate: it is not valid at
    /// this device's time, or another's, or nobody vouches for it.
    enum class Distrust { None, Date, Identity };
    Distrust WhyDistrusted() const;

    // --- Opening it as a server ---

    /// Takes over an open socket of the system.
    void Adopt(int handle);

    struct Request {
        bool wantsWebSocket = false, isGet = false;
        std::string target;
        std::string host;  // by which the client has found this server
    };
    /// Encrypts the connection, if it is to be, and reads what the client wants. All of it may take as long
    /// as the limit says; longer requests than `mostBytes` fail.
    void ReadRequest(std::chrono::milliseconds limit, size_t mostBytes,
                     std::function<void(std::error_code, const Request&)> done);
    /// Agrees to the websocket that was requested.
    void Accept(Done done);
    /// Answers like a web server, and says that there is nothing more. No content is "not found".
    void Answer(const std::string& type, std::optional<std::string> content, Done done);

    // --- Once it is open ---

    /// The longest wait for the other side when opening or closing, and how long it may be silent: after half
    /// of that it is pinged.
    void SetLimits(std::chrono::milliseconds handshake, std::chrono::milliseconds silence,
                   size_t largestMessage);
    /// Gives the next piece of a message, of 64 KB at most, and whether the message ends with it.
    void Read(std::function<void(std::error_code, std::string piece, bool endsMessage)> done);
    /// One at a time; the text must stay until it is done.
    void Write(const std::string& text, Done done);
    /// Says goodbye, and waits for the answer.
    void Close(uint16_t status, const std::string& reason, Done done);
    /// At once: whatever waits fails.
    void Drop();

    /// The other side has said goodbye.
    static bool IsGoodbye(std::error_code code);
    static bool IsTimeout(std::error_code code);

  private:
    class Wire;
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace Engine
