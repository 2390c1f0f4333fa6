#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <string>
#include <string_view>

#include "engine/runtime/Cancellation.h"
#include "engine/runtime/Error.h"

namespace Engine {

/// Whether a host is a loopback name or address of this machine: what is sent there crosses no network.
bool IsThisMachine(std::string_view host);

/// Thrown when a socket operation fails.
class SocketError : public ErrorKind<SocketError> {
    using ErrorKind::ErrorKind;
};

class SocketTimeoutError : public ErrorKind<SocketTimeoutError, SocketError> {
    using ErrorKind::ErrorKind;
};

/// A TCP connection for blocking threads: one of them reads, one writes, and any thread may close it.
class TcpSocket {
  public:
    /// Connects to the first address of the host. Throws SocketError or, within 50 ms of a cancellation,
    /// OperationCancelledError.
    static std::unique_ptr<TcpSocket> Connect(const std::string& host, int port,
                                              std::chrono::milliseconds limit,
                                              const CancellationToken& token = {});

    /// Takes over an open system socket.
    explicit TcpSocket(int handle);
    ~TcpSocket();
    TcpSocket(const TcpSocket&) = delete;

    /// Waits for data and returns how many bytes arrived, up to `size`; 0 if the peer closed the connection.
    size_t Read(void* target, size_t size);
    /// Waits until the system has accepted all of the data.
    void Write(const void* source, size_t size);
    /// Whether a few kilobytes could be sent without waiting.
    bool IsWritable() const;

    /// Makes Read and Write throw SocketTimeoutError after this much time without progress. With 0, the
    /// default, they wait for ever.
    void SetTimeLimit(std::chrono::milliseconds limit);
    /// The same for Write only.
    void SetWriteTimeLimit(std::chrono::milliseconds limit);

    /// Returns the address of the peer, such as "192.0.2.1"; empty if the peer has gone.
    std::string PeerAddress() const;

    /// Ends the connection. A Read that is waiting returns 0, and a Write throws SocketError.
    void Close();
    /// Returns false once it has been closed or an operation on it has failed. Timeouts do not count.
    bool IsConnected() const { return _isConnected; }

  private:
    void SetLimit(int option, std::chrono::milliseconds limit);
    [[noreturn]] void Fail(const char* what);

    const int _handle;
    std::atomic<bool> _isConnected = true;
};

/// Listens for connections at an address of this machine.
class TcpListener {
  public:
    /// Port 0 picks a free port.
    TcpListener(const std::string& host, int port);
    ~TcpListener();
    TcpListener(const TcpListener&) = delete;

    int Port() const { return _port; }
    /// Returns the socket, for system calls.
    int Handle() const { return _handle; }

    /// Waits for the next connection and returns it; returns null after Close.
    std::unique_ptr<TcpSocket> Accept();
    /// Stops listening. A thread that is waiting in Accept returns.
    void Close();

  private:
    int _handle = -1;
    int _port = 0;
    std::atomic<bool> _isOpen = true;
};

}  // namespace Engine
