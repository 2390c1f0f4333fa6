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

/// One end of a websocket, over TCP or TLS, for WebSocketClient and for servers.
///
/// The underlying library, Boost.Beast, consists of templates, which take minutes to compile with the
/// sanitizers. They are instantiated in WebSocketStream.cpp, once for both ends and for both kinds of
/// connection; no other file in src/ includes them. Operations return immediately and call back on the thread
/// of the context. The object must exist until then.
class WebSocketStream {
  public:
    using Done = std::function<void(std::error_code)>;

    /// Runs a piece of work later, on the same thread.
    using Runner = std::function<void(std::function<void()> work)>;

    /// Encrypted if a context for that is given. With a runner, all work that takes time goes through it in
    /// small pieces, so that a server can choose whose turn it is.
    WebSocketStream(boost::asio::io_context& network, boost::asio::ssl::context* encryption,
                    Runner runner = {});
    ~WebSocketStream();

    // --- Opening it as a client ---

    /// Resolves the host, connects to its first address that answers, checks its certificate if the
    /// connection is encrypted, and performs the handshake.
    void Open(std::string host, std::string port, std::string path, Done done);
    /// Returns the time at the host during the handshake, in seconds since 1970, or nullopt if the host did
    /// not send it.
    std::optional<std::time_t> HostTime() const;
    /// Why the host's certificate was rejected, if it was. Date: it is not valid at this device's time.
    /// Identity: it is for a different host, or not trusted.
    enum class CertificateProblem { None, Date, Identity };
    CertificateProblem GetCertificateProblem() const;

    // --- Opening it as a server ---

    /// Takes over an open system socket.
    void Adopt(int handle);

    struct Request {
        bool wantsWebSocket = false, isGet = false;
        std::string target;
        std::string host;  // the name and port by which the client has reached this server
    };
    /// Performs the TLS handshake if the connection is encrypted, and reads the client's request. All of it
    /// together may take as long as the limit; requests whose header or body exceeds `maxBytes` fail.
    void ReadRequest(std::chrono::milliseconds limit, size_t maxBytes,
                     std::function<void(std::error_code, const Request&)> done);
    /// Accepts the requested websocket.
    void Accept(Done done);
    /// Answers like a web server, without keeping the connection alive. Without content, answers "not found".
    void Answer(const std::string& type, std::optional<std::string> content, Done done);

    // --- Open connections ---

    /// Sets the longest wait for the other side when opening or closing, and how long it may be silent. It is
    /// pinged after half of the latter.
    void SetLimits(std::chrono::milliseconds handshake, std::chrono::milliseconds silence,
                   size_t largestMessage);
    /// Calls back with the next piece of a message, at most 64 KB, and whether the message ends with it.
    void Read(std::function<void(std::error_code, std::string piece, bool endsMessage)> done);
    /// One call at a time. The text must exist until it is done.
    void Write(const std::string& text, Done done);
    /// Closes the websocket and waits for the other side to confirm it.
    void Close(uint16_t status, const std::string& reason, Done done);
    /// Closes the socket immediately: all pending operations fail.
    void Drop();

    /// Whether the other side has closed the websocket.
    static bool IsClosedByPeer(std::error_code code);
    static bool IsTimeout(std::error_code code);

  private:
    class Wire;
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace Engine
