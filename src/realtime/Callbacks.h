#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"

/// The events that the client layer reports, and the states that can be read from it.
namespace Realtime {

/// The kinds of callbacks, with their parameters. Those marked (-) are never raised. The two that go to the
/// object concerned are methods of View instead.
enum class RoomCallbackKind : std::int32_t {
    ServiceConnected = 0,          // (-)
    RoomLeft = 1,                  // none
    MasterClientSwitched = 2,      // the new master (player)
    CreateRoomFailed = 3,          // error code (16-bit), error text or null
    JoinRoomFailed = 4,            // the same
    RoomCreated = 5,               // none; RoomJoined follows
    LobbyJoined = 6,               // none
    LobbyLeft = 7,                 // (-)
    Disconnected = 8,              // none
    ConnectionFailed = 9,          // DisconnectCause (32-bit), after being connected; Disconnected follows
    ConnectFailed = 10,            // DisconnectCause, if connecting or reconnecting failed
    RoomListUpdated = 11,          // (-)
    RoomJoined = 12,               // none; players and properties can be read
    PlayerEntered = 13,            // the new player
    PlayerLeft = 14,               // the player who left; their objects are destroyed afterwards
    RandomJoinFailed = 15,         // error code (16-bit), error text or null
    MasterServerConnected = 16,    // none; connected to the server and in no room, also after leaving one
    ViewSerialization = 17,        // goes to the object concerned
    ObjectInstantiated = 18,       // goes to the object concerned
    UserLimitReached = 19,         // (-)
    RoomPropertiesChanged = 20,    // table of the changed entries, null for removed ones
    PlayerPropertiesChanged = 21,  // the player, table of their changed entries
    FriendListUpdated = 22,        // (-)
    AuthenticationFailed = 23,     // (-)
    AuthenticationResponse = 24,   // (-)
    WebCallResponse = 25,          // (-)
    OwnershipRequested = 26,       // (-)
    LobbyStatisticsUpdated = 27,   // (-)
    PlayerActivityChanged = 28,    // the player who was disconnected or has returned
    OwnershipTransferred = 29,     // (-)
};

enum class DisconnectCause : std::int32_t {
    SecurityExceptionOnConnect = 1022,
    ExceptionOnConnect = 1023,  // refused, unreachable or unknown host
    Exception = 1026,
    InternalReceiveException = 1039,   // the connection broke
    DisconnectByClientTimeout = 1040,  // no answer in time
    DisconnectByServerTimeout = 1041,
    DisconnectByServerUserLimit = 1042,  // the server is full: try again in a moment
    DisconnectByServerLogic = 1043,      // closed by the room's master or by the server
    AuthenticationTicketExpired = 32753,
    InvalidRegion = 32756,
    MaxCcuReached = 32757,
    InvalidAuthentication = 32767,
};
ENUM_NAMES(DisconnectCause, SecurityExceptionOnConnect, ExceptionOnConnect, Exception,
           InternalReceiveException, DisconnectByClientTimeout, DisconnectByServerTimeout,
           DisconnectByServerUserLimit, DisconnectByServerLogic, AuthenticationTicketExpired, InvalidRegion,
           MaxCcuReached, InvalidAuthentication)

/// The room service's answers to a request: the error codes of callbacks 3, 4 and 15. Our service sends only
/// those with a comment.
enum class RoomErrorCode : std::int32_t {
    Ok = 0,
    OperationNotAllowedInCurrentState = -3,  // already in a room, or waiting for one
    InvalidOperation = -2,                   // a malformed request
    InternalServerError = -1,
    InvalidAuthentication = 32767,
    GameIdAlreadyExists = 32766,  // create: a room with this name exists
    GameFull = 32765,             // join by name
    GameClosed = 32764,           // join by name
    AlreadyMatched = 32763,
    ServerFull = 32762,  // no more rooms
    UserBlocked = 32761,
    NoRandomMatchFound = 32760,  // no room that matches the search
    GameDoesNotExist = 32758,    // join by name, or return to a room that has ended
    MaxCcuReached = 32757,
    InvalidRegion = 32756,
    CustomAuthenticationFailed = 32755,
    AuthenticationTicketExpired = 32753,
    PluginReportedError = 32752,
    PluginMismatch = 32751,
    JoinFailedPeerAlreadyJoined = 32750,
    JoinFailedFoundInactiveJoiner = 32749,   // this user id is an inactive player of the room
    JoinFailedWithRejoinerNotFound = 32748,  // disconnected for too long, kicked, or too far behind
    JoinFailedFoundExcludedUserId = 32747,
    JoinFailedFoundActiveJoiner = 32746,  // this user id is an active player of the room
    HttpLimitReached = 32745,
    ExternalHttpCallFailed = 32744,
    SlotError = 32742,  // create: too few places for the expected users
    InvalidEncryptionParameters = 32741,
};
ENUM_NAMES(RoomErrorCode, Ok, OperationNotAllowedInCurrentState, InvalidOperation, InternalServerError,
           InvalidAuthentication, GameIdAlreadyExists, GameFull, GameClosed, AlreadyMatched, ServerFull,
           UserBlocked, NoRandomMatchFound, GameDoesNotExist, MaxCcuReached, InvalidRegion,
           CustomAuthenticationFailed, AuthenticationTicketExpired, PluginReportedError, PluginMismatch,
           JoinFailedPeerAlreadyJoined, JoinFailedFoundInactiveJoiner, JoinFailedWithRejoinerNotFound,
           JoinFailedFoundExcludedUserId, JoinFailedFoundActiveJoiner, HttpLimitReached,
           ExternalHttpCallFailed, SlotError, InvalidEncryptionParameters)

enum class ConnectionState { Disconnected, Connecting, Connected, Disconnecting, Initialising };

enum class PeerState : std::uint8_t {
    Disconnected = 0,
    Connecting = 1,
    Connected = 3,
    Disconnecting = 4,
    InitialisingApplication = 10,
};
ENUM_NAMES(PeerState, Disconnected, Connecting, Connected, Disconnecting, InitialisingApplication)

enum class ServerKind : std::int32_t { MasterServer = 0, GameServer = 1, NameServer = 2 };
ENUM_NAMES(ServerKind, MasterServer, GameServer, NameServer)

}  // namespace Realtime
