#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <string>
#include <string_view>

#include "engine/runtime/Cancellation.h"
#include "engine/runtime/Error.h"

namespace Engine {

/// Whether a host's name or address stands for this machine: what is said to it crosses no network.
bool IsThisMachine(std::string_view host);

/// A connection that could not be opened or that broke.
class SocketError : public ErrorKind<SocketError> {
    using ErrorKind::ErrorKind;
};

class SocketTimeoutError : public ErrorKind<SocketTimeoutError, SocketError> {
    using ErrorKind::ErrorKind;
};

/// A TCP connection for threads that block: one of them reads, one writes, and any thread may close it.
class TcpSocket {
  public:
    /// Opens a connection to the first address of the host. Raises SocketError or, within 50 ms of a
    /// cancellation, OperationCancelledError.
    static std::unique_ptr<TcpSocket> Connect(const std::string& host, int port,
                                              std::chrono::milliseconds limit,
                                              const CancellationToken& token = {});

    /// Takes over an open socket of the system.
    explicit TcpSocket(int handle);
    ~TcpSocket();
    TcpSocket(const TcpSocket&) = delete;

    /// Waits for bytes and returns how many came, up to `size`; 0 when the peer has closed the connection.
    size_t Read(void* target, size_t size);
    /// Waits until everything is on its way.
    void Write(const void* source, size_t size);
    /// Whether a few kilobytes would be on their way at once.
    bool TakesMore() const;

    /// After that long without progress Read and Write raise SocketTimeoutError. 0, as at first: they wait
    /// for ever.
    void SetTimeLimit(std::chrono::milliseconds limit);
    /// The same for Write alone.
    void SetWriteTimeLimit(std::chrono::milliseconds limit);

    /// "192.0.2.1": where the other end is. Empty when it has gone.
    std::string PeerAddress() const;

    /// Ends the connection; a thread that waits in Read or Write returns from it.
    void Close();
    /// Until it is closed or an operation on it fails.
    bool IsConnected() const { return _isConnected; }

  private:
    void SetLimit(int option, std::chrono::milliseconds limit);
    [[noreturn]] void Fail(const char* what);

    const int _handle;
    std::atomic<bool> _isConnected = true;
};

/// Waits for connections at an address of this machine.
class TcpListener {
  public:
    /// Port 0 takes a free one.
    TcpListener(const std::string& host, int port);
    ~TcpListener();
    TcpListener(const TcpListener&) = delete;

    int Port() const { return _port; }
    /// For what the system can do with a socket.
    int Handle() const { return _handle; }

    /// The next connection; null after Close.
    std::unique_ptr<TcpSocket> Accept();
    /// A thread that waits in Accept returns from it.
    void Close();

  private:
    int _handle = -1;
    int _port = 0;
    std::atomic<bool> _isOpen = true;
};

}  // namespace Engine
