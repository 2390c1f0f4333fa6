#pragma once

#include "realtime/Callbacks.h"
#include "realtime/View.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick {

using Realtime::DisconnectCause;
using Realtime::RoomCallbackKind;

/// Receives the callbacks of the room service. By default, the methods do nothing. Apart from
/// `OnObjectInstantiated`, they are only called on members of `RoomCallbackDispatch::Targets`.
class RoomCallbacks {
  public:
    virtual ~RoomCallbacks() = default;

    // --- Connection ---
    virtual void OnServiceConnected() {}
    virtual void OnMasterServerConnected() {}
    virtual void OnConnectFailed(DisconnectCause cause) {}     // connecting or returning to the room failed
    virtual void OnConnectionFailed(DisconnectCause cause) {}  // the connection was lost
    virtual void OnDisconnected() {}
    virtual void OnUserLimitReached() {}
    virtual void OnAuthenticationFailed(const std::optional<std::string>& message) {}
    virtual void OnAuthenticationResponse(const Realtime::TableRef& data) {}
    virtual void OnWebCallResponse(const Realtime::TableRef& response) {}

    // --- Joining and leaving rooms. Failures have an error code (16-bit) and a text or null. ---
    virtual void OnLobbyJoined() {}
    virtual void OnLobbyLeft() {}
    virtual void OnLobbyStatisticsUpdated() {}
    virtual void OnRoomListUpdated() {}
    virtual void OnFriendListUpdated() {}
    virtual void OnRoomCreated() {}
    virtual void OnCreateRoomFailed(const Realtime::ListRef& codeAndMessage) {}
    virtual void OnRoomJoined() {}
    virtual void OnJoinRoomFailed(const Realtime::ListRef& codeAndMessage) {}
    virtual void OnRandomJoinFailed(const Realtime::ListRef& codeAndMessage) {}
    virtual void OnRoomLeft() {}

    // --- In a room ---
    virtual void OnMasterClientSwitched(const RoomPlayer& newMaster) {}
    virtual void OnPlayerEntered(const RoomPlayer& player) {}
    virtual void OnPlayerLeft(const RoomPlayer& player) {}
    virtual void OnPlayerActivityChanged(const RoomPlayer& player) {}
    virtual void OnRoomPropertiesChanged(const Realtime::TableRef& changes) {}
    virtual void OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) {}
    virtual void OnOwnershipRequested(const Realtime::ListRef& viewAndPlayer) {}
    virtual void OnOwnershipTransferred(const Realtime::ListRef& viewAndPlayers) {}

    /// Called on the components of the object concerned, registered or not, when it has been instantiated.
    virtual void OnObjectInstantiated(const Realtime::MessageInfo& info) {}
};

/// The base of components that receive callbacks.
class RoomBehavior : public Component, public RoomCallbacks {
    REFLECTED(RoomBehavior, Component)
};

}  // namespace Vornhelm::Tarnwick
