#include "tarnwick/room/RoomOperations.h"

#include "tarnwick/room/ConnectionOperations.h"

namespace Vornhelm::Tarnwick {
namespace Room {

/// The base of operations that end in a room. They can pause the message queue inside the callback, so that
/// no event of the room is handled before the game is ready for it.
template <class T>
class JoiningOperation : public AsyncOperation<T> {
  public:
    void OnRoomJoined() override {
        if (_isMessageQueueRunning) RoomService::Client().SetMessageQueueRunning(*_isMessageQueueRunning);
        this->SetSuccess();
    }
    void OnJoinRoomFailed(const Realtime::ListRef& codeAndMessage) override {
        this->template SetFailure<RoomJoinFailedException>(codeAndMessage);
    }
    void OnConnectionFailed(DisconnectCause cause) override {
        this->SetFailure(RoomConnectFailedException(cause));
    }

  protected:
    std::optional<bool> _isMessageQueueRunning;  // unset: unchanged
};

class AsyncCreateRoom : public JoiningOperation<AsyncCreateRoom> {
    REFLECTED(AsyncCreateRoom, JoiningOperation<AsyncCreateRoom>)

  public:
    Task<> CreateRoom(std::string roomName, Realtime::RoomOptions roomOptions, Realtime::Lobby typedLobby,
                      Realtime::Texts expectedUsers) {
        co_await FinishWithPeerState(
            RoomService::Client().CreateRoom(roomName, roomOptions, typedLobby, expectedUsers),
            "creating a room was refused");
    }

    Task<> FindOrCreateRoom(std::string sqlLobbyFilter, std::string roomName,
                            Realtime::RoomOptions roomOptions, Realtime::Lobby typedLobby,
                            Realtime::Texts expectedUsers) {
        _isMessageQueueRunning = false;
        co_await FinishWithPeerState(RoomService::Client().FindOrCreateRoom(
                                         sqlLobbyFilter, roomName, roomOptions, typedLobby, expectedUsers),
                                     "finding or creating a room was refused");
    }

    void OnRoomCreated() override { _isMessageQueueRunning.reset(); }
    void OnJoinRoomFailed(const Realtime::ListRef&) override {}
    void OnCreateRoomFailed(const Realtime::ListRef& codeAndMessage) override {
        SetFailure<RoomCreateFailedException>(codeAndMessage);
    }
};
FIELDS(AsyncCreateRoom)

class AsyncJoinRoom : public JoiningOperation<AsyncJoinRoom> {
    REFLECTED(AsyncJoinRoom, JoiningOperation<AsyncJoinRoom>)

  public:
    Task<> JoinRoom(std::string roomName, Realtime::Texts expectedUsers, bool isMessageQueueRunning) {
        _isMessageQueueRunning = isMessageQueueRunning;
        co_await FinishWithPeerState(RoomService::Client().JoinRoom(roomName, expectedUsers),
                                     "joining the room was refused");
    }
};
FIELDS(AsyncJoinRoom)

class AsyncJoinRandomRoom : public JoiningOperation<AsyncJoinRandomRoom> {
    REFLECTED(AsyncJoinRandomRoom, JoiningOperation<AsyncJoinRandomRoom>)

  public:
    Task<> JoinRandomRoom(Realtime::TableRef expectedCustomRoomProperties, uint8_t expectedMaxPlayers,
                          Realtime::MatchmakingMode matchingType, Realtime::Lobby typedLobby,
                          std::string sqlLobbyFilter, Realtime::Texts expectedUsers,
                          bool isMessageQueueRunning) {
        _isMessageQueueRunning = isMessageQueueRunning;
        co_await FinishWithPeerState(
            RoomService::Client().JoinRandomRoom(expectedCustomRoomProperties, expectedMaxPlayers,
                                                 matchingType, typedLobby, sqlLobbyFilter, expectedUsers),
            "joining a random room was refused");
    }

    void OnRandomJoinFailed(const Realtime::ListRef& codeAndMessage) override {
        OnJoinRoomFailed(codeAndMessage);
    }
};
FIELDS(AsyncJoinRandomRoom)

class AsyncLeaveRoom : public AsyncOperation<AsyncLeaveRoom> {
    REFLECTED(AsyncLeaveRoom, AsyncOperation<AsyncLeaveRoom>)

  public:
    Task<> LeaveRoom() {
        if (RoomService::Client().LeaveRoom()) {
            co_await WaitForResult();
        } else {
            SetSuccess();  // there is no room to leave
        }
        Done();
    }

    void OnMasterServerConnected() override { SetSuccess(); }
    void OnConnectionFailed(DisconnectCause cause) override { SetFailure(RoomConnectFailedException(cause)); }
};
FIELDS(AsyncLeaveRoom)

}  // namespace Room

using namespace Room;

Task<> RoomOperations::ConnectUsingSettings(const std::string& gameVersion) {
    return AsyncConnect::Create()->ConnectUsingSettings(gameVersion);
}
Task<> RoomOperations::Connect(const std::string& masterServerAddress, int port, const std::string& appId,
                               const std::string& gameVersion) {
    return AsyncConnect::Create()->Connect(masterServerAddress, port, appId, gameVersion);
}
Task<> RoomOperations::Disconnect() {
    return AsyncDisconnect::Create()->Disconnect();
}
Task<> RoomOperations::ReconnectAndRejoin(bool isMessageQueueRunning) {
    return AsyncReconnectAndRejoin::Create()->ReconnectAndRejoin(isMessageQueueRunning);
}
Task<> RoomOperations::CreateRoom(const std::string& roomName, const Realtime::RoomOptions& roomOptions,
                                  const Realtime::Lobby& typedLobby, const Texts& expectedUsers) {
    return AsyncCreateRoom::Create()->CreateRoom(roomName, roomOptions, typedLobby, expectedUsers);
}
Task<> RoomOperations::FindOrCreateRoom(const std::string& sqlLobbyFilter, const std::string& roomName,
                                        const Realtime::RoomOptions& roomOptions,
                                        const Realtime::Lobby& typedLobby, const Texts& expectedUsers) {
    return AsyncCreateRoom::Create()->FindOrCreateRoom(sqlLobbyFilter, roomName, roomOptions, typedLobby,
                                                       expectedUsers);
}
Task<> RoomOperations::JoinRoom(const std::string& roomName, const Texts& expectedUsers,
                                bool isMessageQueueRunning) {
    return AsyncJoinRoom::Create()->JoinRoom(roomName, expectedUsers, isMessageQueueRunning);
}
Task<> RoomOperations::JoinRandomRoom(const Realtime::TableRef& expectedCustomRoomProperties,
                                      uint8_t expectedMaxPlayers, Realtime::MatchmakingMode matchingType,
                                      const Realtime::Lobby& typedLobby, const std::string& sqlLobbyFilter,
                                      const Texts& expectedUsers, bool isMessageQueueRunning) {
    return AsyncJoinRandomRoom::Create()->JoinRandomRoom(expectedCustomRoomProperties, expectedMaxPlayers,
                                                         matchingType, typedLobby, sqlLobbyFilter,
                                                         expectedUsers, isMessageQueueRunning);
}
Task<> RoomOperations::LeaveRoom() {
    return AsyncLeaveRoom::Create()->LeaveRoom();
}

}  // namespace Vornhelm::Tarnwick
