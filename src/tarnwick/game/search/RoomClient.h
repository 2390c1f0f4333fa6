#pragma once

#include "realtime/Client.h"
#include "tarnwick/game/search/RoomRequests.h"
#include "tarnwick/settings/region/RegionCatalog.h"

namespace Vornhelm::Tarnwick {

/// Takes a player who is not in a room into one: a new room, one that matches a search, or a named one.
///
/// Each operation connects, reports its progress, and can be cancelled. If it succeeds, the player is in the
/// room. If it fails, the player is disconnected, and the next operation can start at once. Only one can run
/// at a time.
class RoomClient {
  public:
    /// Region, players online, and the round-trip time in ms.
    using StatusHandler = std::function<void(const RegionRef&, int32_t, int32_t)>;

    static Task<RoomResult> Create(std::optional<std::string> region,
                                   std::shared_ptr<CreateRoomOptions> options, StatusHandler handler,
                                   CancellationToken cancellationToken);
    static Task<RoomResult> FindRoom(std::optional<std::string> region,
                                     std::shared_ptr<RoomSearchFilter> filter, StatusHandler handler,
                                     CancellationToken cancellationToken);
    static Task<> JoinRoom(std::optional<std::string> region, std::shared_ptr<JoinRoomRequest> request,
                           StatusHandler handler, CancellationToken cancellationToken);
    /// Disconnects, but keeps the player's place in a room for a while.
    static Task<> Disconnect();
    /// For players who will not return. Does nothing if there is no connection.
    static Task<> Leave();

    /// For players who cancel: if they are not in a room yet, the pending request fails at once, even if the
    /// server does not answer.
    static void AbortOperation();

    /// For players who wait for others: whether a search would find some in another room. Call it repeatedly;
    /// the first answers arrive after a second or two.
    static bool HasPlayersInOtherRooms();

    /// Whether the player's current room has a public match that this game can load. A modified client can
    /// create other rooms.
    static bool HasPlayableMatch();

    /// The pause after a failed random join or if the server is full, and before leaving a room that has not
    /// admitted the player. Players who cancel do not have to wait for it.
    static inline std::chrono::milliseconds RetryDelay{2000};
    /// Without a network, each attempt to connect fails at once. With this pause, the attempts last for about
    /// ten seconds. Tests use a shorter pause.
    static inline std::chrono::milliseconds RetryDelayWithoutNetwork{1000};

    static bool IsActive() { return _isActive; }
    /// Whether a player with that play time, in seconds, counts as new.
    static TriState FlagForPlayTime(float seconds) {
        return seconds < 7200 ? TriState::True : TriState::False;
    }
    /// Returns a room's full name, which always starts with its mode.
    static std::string ModeQualifiedName(const std::string& text, const AssetRef<Game::GameMode>& mode);
    /// Players who leave a room because nobody is playing there meet in a room whose name consists of the
    /// mode and a number. Returns that number: 1, or the next one if the room that they leave has a number.
    /// After 5 it is 1 again.
    static int MeetingRoomNumber(const std::string& room);

  private:
    using Levels = std::vector<AssetRef<Level::LevelDefinition>>;
    using Texts = std::vector<std::string>;

    // --- A session: from connecting to being in a room ---
    static void Begin(const std::string& regionCode, const RoomRequest& request, StatusHandler handler,
                      CancellationToken cancellationToken);
    static void End();
    /// Whether the session has been cancelled but has not ended yet. The next one has to wait for that.
    static bool IsEnding() { return _isActive && _cancellationToken.IsCancelled(); }
    /// Runs the work of a session. Disconnects if it fails.
    static Task<> Run(std::function<Task<>()> work);
    /// Throws if the session was cancelled; otherwise reports the status.
    static void ReportStatus();
    /// Makes up to ten attempts, as long as it is the connection that fails. Each one reconnects first if
    /// necessary.
    static Task<> Retry(std::function<Task<>()> operation);
    static Task<> Connect();
    static Task<> ConnectToRegion(RegionRef server);
    static Realtime::Lobby Lobby();

    static Task<> CreateSession(std::shared_ptr<CreateRoomOptions> options);
    static Task<> FindSession(std::shared_ptr<RoomSearchFilter> filter);
    static Task<> JoinSession(std::shared_ptr<JoinRoomRequest> request);

    // --- Steps within a session ---
    static Task<> SearchOrCreate(std::shared_ptr<RoomSearchFilter> request);
    /// For players who leave a room in which nobody plays. Returns false if they could not enter another
    /// room or were not admitted to it.
    static Task<bool> JoinMeetingRoom(std::shared_ptr<RoomSearchFilter> request);
    static Task<bool> JoinRandomRoom(AssetRef<Game::GameMode> gameMode, std::string filter,
                                     Texts expectedPlayers);
    /// With a filter, also accepts a room that matches it or has that name. Returns true if somebody else has
    /// created the room.
    static Task<bool> CreateRoom(AssetRef<Game::GameMode> gameMode, Levels levels, Texts expectedPlayers,
                                 TriState sandboxFilter, std::string roomName, RoomAccess gameType,
                                 int32_t sessionId, std::string joinFilter = "");
    static Task<> JoinRoom(std::string roomName, Texts expectedPlayers);
    /// Waits briefly for a second player. Returns whether there is one.
    static Task<bool> WaitForPlayers();
    static void CheckPrivateRoomAccess(const JoinRoomRequest& request);
    /// Leaves the room again if the player may not stay.
    static Task<bool> StayIfAdmitted();
    enum class Admission { Accepted, Rejected, Unplayable, Unanswered };
    /// Asks the player service, which may be unavailable for a moment. A search waits a few seconds for it in
    /// total, not in each room.
    static Task<Admission> CheckAdmission();
    /// Throws if the connection to the room was lost before the player was admitted, so that the search
    /// continues.
    static void CheckInRoom();
    static Task<> LeaveRejectedRoom(Admission reason);

    static inline bool _isActive = false;
    static inline std::optional<double> _unansweredSince;  // when the player service stopped answering
    static inline std::string _lobbyName;
    static inline CancellationToken _cancellationToken;
    static inline RegionRef _region;
    static inline StatusHandler _statusHandler;
};

}  // namespace Vornhelm::Tarnwick
