#pragma once

#include "tarnwick/room/AsyncOperation.h"

namespace Vornhelm::Tarnwick::Room {

class AsyncConnect : public AsyncOperation<AsyncConnect> {
    REFLECTED(AsyncConnect, AsyncOperation<AsyncConnect>)

  public:
    Task<> ConnectUsingSettings(std::string gameVersion);
    Task<> Connect(std::string masterServerAddress, int port, std::string appId, std::string gameVersion);

    void OnLobbyJoined() override { SetSuccess(); }
    void OnMasterServerConnected() override { SetSuccess(); }
    void OnConnectFailed(DisconnectCause cause) override { SetFailure(RoomConnectFailedException(cause)); }
};

/// Always succeeds.
class AsyncDisconnect : public AsyncOperation<AsyncDisconnect> {
    REFLECTED(AsyncDisconnect, AsyncOperation<AsyncDisconnect>)

  public:
    Task<> Disconnect();

    void OnDisconnected() override { SetSuccess(); }

  private:
    /// Gives the lower layer of the connection time to settle.
    Task<> FinishDisconnect();
};

/// Returns to the last room after a lost connection.
class AsyncReconnectAndRejoin : public AsyncOperation<AsyncReconnectAndRejoin> {
    REFLECTED(AsyncReconnectAndRejoin, AsyncOperation<AsyncReconnectAndRejoin>)

  public:
    /// `isMessageQueueRunning` is applied inside the callback of the join.
    Task<> ReconnectAndRejoin(bool isMessageQueueRunning);

    void OnRoomJoined() override;
    void OnJoinRoomFailed(const Realtime::ListRef& codeAndMessage) override;
    void OnConnectFailed(DisconnectCause cause) override { SetFailure(RoomConnectFailedException(cause)); }
    void OnConnectionFailed(DisconnectCause cause) override { SetFailure(RoomConnectFailedException(cause)); }

  private:
    bool _isMessageQueueRunning = false;
};

}  // namespace Vornhelm::Tarnwick::Room
