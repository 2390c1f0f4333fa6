#pragma once

#include "tarnwick/core/Engine.h"

namespace Realtime {
struct RoomOptions;
struct Lobby;
class Table;
enum class MatchmakingMode : std::uint8_t;
}  // namespace Realtime

namespace Vornhelm::Tarnwick {

/// The requests to the room service as tasks. Await one before starting the next. If a task fails, it throws
/// one of the errors in RoomOperationErrors.h.
class RoomOperations {
  public:
    using Texts = std::vector<std::string>;

    static Task<> ConnectUsingSettings(const std::string& gameVersion);
    static Task<> Connect(const std::string& masterServerAddress, int port, const std::string& appId,
                          const std::string& gameVersion);
    static Task<> Disconnect();
    static Task<> ReconnectAndRejoin(bool isMessageQueueRunning);

    /// Ends when the client has joined the new room.
    static Task<> CreateRoom(const std::string& roomName, const Realtime::RoomOptions& roomOptions,
                             const Realtime::Lobby& typedLobby, const Texts& expectedUsers);
    /// Joins a room that matches the filter, with the message queue paused. Creates one if there is none.
    static Task<> FindOrCreateRoom(const std::string& sqlLobbyFilter, const std::string& roomName,
                                   const Realtime::RoomOptions& roomOptions,
                                   const Realtime::Lobby& typedLobby, const Texts& expectedUsers);
    static Task<> JoinRoom(const std::string& roomName, const Texts& expectedUsers,
                           bool isMessageQueueRunning);
    static Task<> JoinRandomRoom(const std::shared_ptr<Realtime::Table>& expectedCustomRoomProperties,
                                 uint8_t expectedMaxPlayers, Realtime::MatchmakingMode matchingType,
                                 const Realtime::Lobby& typedLobby, const std::string& sqlLobbyFilter,
                                 const Texts& expectedUsers, bool isMessageQueueRunning);
    /// Ends when the client can enter another room; at once if it is in none.
    static Task<> LeaveRoom();
};

}  // namespace Vornhelm::Tarnwick
