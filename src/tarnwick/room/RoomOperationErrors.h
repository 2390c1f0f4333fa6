#pragma once

#include "realtime/Client.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Room {

/// The base of all errors of operations on the room service.
class RoomOperationException : public ErrorKind<RoomOperationException> {
  public:
    explicit RoomOperationException(std::string message = "the room operation failed")
        : ErrorKind(std::move(message)) {}
};

/// The connection could not be established, or was lost.
class RoomConnectFailedException : public ErrorKind<RoomConnectFailedException, RoomOperationException> {
  public:
    explicit RoomConnectFailedException(Realtime::DisconnectCause cause)
        : _serverAddress(Realtime::LastServer::Address), _server(Realtime::LastServer::Kind), _cause(cause) {}

    /// The server that the client last tried to connect to.
    const std::string& ServerAddress() const { return _serverAddress; }
    Realtime::ServerKind Server() const { return _server; }
    Realtime::DisconnectCause Cause() const { return _cause; }

  private:
    std::string _serverAddress;
    Realtime::ServerKind _server;
    Realtime::DisconnectCause _cause;
};

/// The server has refused the login: it uses a different version of the protocol.
class RoomVersionException : public ErrorKind<RoomVersionException, RoomOperationException> {
    using ErrorKind::ErrorKind;
};

class RoomCreateFailedException : public ErrorKind<RoomCreateFailedException, RoomOperationException> {
  public:
    RoomCreateFailedException(int16_t code, std::optional<std::string> errorMessage)
        : _code(code), _errorMessage(std::move(errorMessage)) {}

    int16_t Code() const { return _code; }
    const std::optional<std::string>& ErrorMessage() const { return _errorMessage; }

  private:
    int16_t _code;
    std::optional<std::string> _errorMessage;
};

class RoomJoinFailedException : public ErrorKind<RoomJoinFailedException, RoomOperationException> {
  public:
    RoomJoinFailedException(int16_t code, std::optional<std::string> errorMessage)
        : ErrorKind(Format("joining the room failed with code {0}: {1}", code, errorMessage)),
          _code(code),
          _errorMessage(std::move(errorMessage)) {}

    int16_t Code() const { return _code; }
    const std::optional<std::string>& ErrorMessage() const { return _errorMessage; }

  private:
    int16_t _code;
    std::optional<std::string> _errorMessage;
};

/// The client refused the request in its current state.
class WrongPeerStateException : public ErrorKind<WrongPeerStateException, RoomOperationException> {
  public:
    WrongPeerStateException(std::string errorMessage, Realtime::PeerState peerState)
        : _errorMessage(std::move(errorMessage)), _peerState(peerState) {}

    const std::string& ErrorMessage() const { return _errorMessage; }
    Realtime::PeerState PeerState() const { return _peerState; }

  private:
    std::string _errorMessage;
    Realtime::PeerState _peerState;
};

class RoomRejoinRefusedException : public ErrorKind<RoomRejoinRefusedException, RoomOperationException> {
    using ErrorKind::ErrorKind;
};

/// The client left a room right after entering it: the room is private, or its match cannot be played.
class RoomOperationAbortedException
    : public ErrorKind<RoomOperationAbortedException, RoomOperationException> {
    using ErrorKind::ErrorKind;
};

/// The outcome of an operation: success, or the error.
class RoomOperationResult {
  public:
    RoomOperationResult() = default;
    explicit RoomOperationResult(std::exception_ptr error) : _exception(std::move(error)) {
        if (!_exception) throw ArgumentNullError("a failure needs an error");
    }

    bool IsSuccess() const { return !_exception; }
    const std::exception_ptr& Exception() const { return _exception; }

  private:
    std::exception_ptr _exception;
};

}  // namespace Vornhelm::Tarnwick::Room
