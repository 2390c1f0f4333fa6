#include "tarnwick/room/ConnectionOperations.h"

#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/core/ServiceSettings.h"

namespace Vornhelm::Tarnwick::Room {

FIELDS(AsyncConnect)
FIELDS(AsyncDisconnect)
FIELDS(AsyncReconnectAndRejoin)

Task<> AsyncConnect::ConnectUsingSettings(std::string gameVersion) {
    Realtime::Client& client = RoomService::Client();
    client.settings = {ServiceAddress::Current().host, Realtime::DefaultPort,
                       ServiceSettings::Instance()->RoomApplicationId()};
    co_await FinishWithPeerState(client.ConnectUsingSettings(gameVersion),
                                 "connecting with the stored settings was refused");
}

Task<> AsyncConnect::Connect(std::string masterServerAddress, int port, std::string appId,
                             std::string gameVersion) {
    co_await FinishWithPeerState(
        RoomService::Client().Connect(masterServerAddress, uint16_t(port), appId, gameVersion),
        "connecting was refused");
}

Task<> AsyncDisconnect::Disconnect() {
    Realtime::Client& client = RoomService::Client();
    if (client.ConnectionState() == Realtime::ConnectionState::Disconnected) {
        SetSuccess();
    } else {
        client.SetMessageQueueRunning(true);
        client.Disconnect();
        co_await WaitForResult();
    }
    co_await FinishDisconnect();
}

Task<> AsyncDisconnect::FinishDisconnect() {
    if (RoomService::Client().PeerState() != Realtime::PeerState::Disconnected) {
        co_await Delay(std::chrono::seconds(2));
    }
    Done();
}

Task<> AsyncReconnectAndRejoin::ReconnectAndRejoin(bool isMessageQueueRunning) {
    _isMessageQueueRunning = isMessageQueueRunning;
    co_await Finish(RoomService::Client().ReconnectAndRejoin(), RoomRejoinRefusedException().ToPointer());
}

void AsyncReconnectAndRejoin::OnRoomJoined() {
    RoomService::Client().SetMessageQueueRunning(_isMessageQueueRunning);
    SetSuccess();
}

void AsyncReconnectAndRejoin::OnJoinRoomFailed(const Realtime::ListRef& codeAndMessage) {
    SetFailure<RoomJoinFailedException>(codeAndMessage);
}

}  // namespace Vornhelm::Tarnwick::Room
