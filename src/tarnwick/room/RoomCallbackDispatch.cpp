#include "tarnwick/room/RoomCallbackDispatch.h"

#include "engine/runtime/Journal.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {
namespace {

using Realtime::ListRef;
using Realtime::TableRef;

/// Returns a function that passes the payload to the method for this kind. It throws InvalidCastError if the
/// payload has a different type, and NullReferenceError if a cause is null.
std::function<void(RoomCallbacks&)> CallFor(RoomCallbackKind kind, const Realtime::Value& payload) {
    using Kind = RoomCallbackKind;
    const auto plain = [](void (RoomCallbacks::*operation)()) {
        return [operation](RoomCallbacks& target) { (target.*operation)(); };
    };
    const auto with = [&]<class T>(void (RoomCallbacks::*operation)(const T&)) {
        return [operation, &payload](RoomCallbacks& target) { (target.*operation)(payload.As<T>()); };
    };
    const auto withCause = [&](void (RoomCallbacks::*operation)(DisconnectCause)) {
        return [operation, &payload](RoomCallbacks& target) {
            (target.*operation)(payload.As<DisconnectCause>());
        };
    };
    switch (kind) {
        case Kind::ServiceConnected:
            return plain(&RoomCallbacks::OnServiceConnected);
        case Kind::RoomLeft:
            return plain(&RoomCallbacks::OnRoomLeft);
        case Kind::MasterClientSwitched:
            return with(&RoomCallbacks::OnMasterClientSwitched);
        case Kind::CreateRoomFailed:
            return with(&RoomCallbacks::OnCreateRoomFailed);
        case Kind::JoinRoomFailed:
            return with(&RoomCallbacks::OnJoinRoomFailed);
        case Kind::RoomCreated:
            return plain(&RoomCallbacks::OnRoomCreated);
        case Kind::LobbyJoined:
            return plain(&RoomCallbacks::OnLobbyJoined);
        case Kind::LobbyLeft:
            return plain(&RoomCallbacks::OnLobbyLeft);
        case Kind::Disconnected:
            return plain(&RoomCallbacks::OnDisconnected);
        case Kind::ConnectionFailed:
            return withCause(&RoomCallbacks::OnConnectionFailed);
        case Kind::ConnectFailed:
            return withCause(&RoomCallbacks::OnConnectFailed);
        case Kind::RoomListUpdated:
            return plain(&RoomCallbacks::OnRoomListUpdated);
        case Kind::RoomJoined:
            return plain(&RoomCallbacks::OnRoomJoined);
        case Kind::PlayerEntered:
            return with(&RoomCallbacks::OnPlayerEntered);
        case Kind::PlayerLeft:
            return with(&RoomCallbacks::OnPlayerLeft);
        case Kind::RandomJoinFailed:
            return with(&RoomCallbacks::OnRandomJoinFailed);
        case Kind::MasterServerConnected:
            return plain(&RoomCallbacks::OnMasterServerConnected);
        case Kind::UserLimitReached:
            return plain(&RoomCallbacks::OnUserLimitReached);
        case Kind::RoomPropertiesChanged:
            return with(&RoomCallbacks::OnRoomPropertiesChanged);
        case Kind::PlayerPropertiesChanged:
            return with(&RoomCallbacks::OnPlayerPropertiesChanged);
        case Kind::FriendListUpdated:
            return plain(&RoomCallbacks::OnFriendListUpdated);
        case Kind::AuthenticationFailed:
            return [&payload](RoomCallbacks& target) {
                target.OnAuthenticationFailed(
                    payload.Is<std::string>() ? std::optional(payload.As<std::string>()) : std::nullopt);
            };
        case Kind::AuthenticationResponse:
            return with(&RoomCallbacks::OnAuthenticationResponse);
        case Kind::WebCallResponse:
            return with(&RoomCallbacks::OnWebCallResponse);
        case Kind::OwnershipRequested:
            return with(&RoomCallbacks::OnOwnershipRequested);
        case Kind::LobbyStatisticsUpdated:
            return plain(&RoomCallbacks::OnLobbyStatisticsUpdated);
        case Kind::PlayerActivityChanged:
            return with(&RoomCallbacks::OnPlayerActivityChanged);
        case Kind::OwnershipTransferred:
            return with(&RoomCallbacks::OnOwnershipTransferred);
        // Both concern one object and are passed to its components.
        case Kind::ViewSerialization:
        case Kind::ObjectInstantiated:
            break;
    }
    return nullptr;
}

}  // namespace

OrderedSet<Ref<RoomCallbacks>>& RoomCallbackDispatch::Targets() {
    static auto* const targets = new OrderedSet<Ref<RoomCallbacks>>;  // destruction hooks use it at exit
    return *targets;
}

void RoomCallbackDispatch::Dispatch(RoomCallbackKind kind, const Realtime::List& parameters) {
    static const auto& marker = *new ProfilerMarker("RoomCallbacks");
    const Realtime::Value payload = parameters.size() == 1 ? parameters[0] : Realtime::Value(parameters);
    const auto call = CallFor(kind, payload);

    marker.BeginWithContext(kind);
    const OrderedSet<Ref<RoomCallbacks>> present = Targets();
    for (const Ref<RoomCallbacks>& target : present) {
        marker.BeginWithContext(target);
        if (call) {
            RoomService::Client().Guard("a callback of the room service", [&] { call(*target); });
        } else {
            Journal::Error("room callback " + std::to_string(int(kind)) +
                           " cannot be delivered to everybody");
        }
        marker.End();
    }
    marker.End();
}

}  // namespace Vornhelm::Tarnwick
