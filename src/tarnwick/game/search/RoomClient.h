#pragma once

#include "realtime/Client.h"
#include "tarnwick/game/search/RoomRequests.h"
#include "tarnwick/settings/region/RegionCatalog.h"

namespace Vornhelm::Tarnwick {

/// Takes the player from being nowhere into a room of a region: a new one, a fitting one or a named one.
///
/// Each operation connects, reports its progress, and can be cancelled. When it succeeds, the player is in
/// the room. When it fails, he is disconnected, and the next operation can start at once. One runs at a time.
class RoomClient {
  public:
    /// Region, players online, milliseconds there and back.
    using StatusHandler = std::function<void(const RegionRef&, int32_t, int32_t)>;

    static Task<RoomResult> Create(std::optional<std::string> region,
                                   std::shared_ptr<CreateRoomOptions> options, StatusHandler handler,
                                   CancellationToken cancellationToken);
    static Task<RoomResult> FindRoom(std::optional<std::string> region,
                                     std::shared_ptr<RoomSearchFilter> filter, StatusHandler handler,
                                     CancellationToken cancellationToken);
    static Task<> JoinRoom(std::optional<std::string> region, std::shared_ptr<JoinRoomRequest> request,
                           StatusHandler handler, CancellationToken cancellationToken);
    /// Keeps the player's place in a room for a while.
    static Task<> Disconnect();
    /// For who does not come back. Without a connection there is nothing left to do.
    static Task<> Leave();

    /// For who cancels: what the operation waits for fails now. Without a network it would have to run out of
    /// time, which takes ten seconds.
    static void StopWaiting();

    /// For who waits for others in a room: whether a search would lead him to some. Ask again and again; the
    /// first answers come after a second or two.
    static bool HasOthersElsewhere();

    /// Whether the room that the player is in has a match for everybody, which this game can load. A changed
    /// game can open others.
    static bool HasPlayableMatch();

    /// Before a further attempt, and before leaving a refused room. Who cancels waits for none of it.
    static inline std::chrono::milliseconds Pause{2000};
    /// While there is no network, each attempt to connect fails at once. With this pause they outlive some
    /// ten seconds of it. Tests have less patience.
    static inline std::chrono::milliseconds PauseWithoutNetwork{1000};

    static bool IsActive() { return _isActive; }
    /// Whether a player with that play time, in seconds, belongs among newcomers.
    static TriState FlagForPlayTime(float seconds) {
        return seconds < 7200 ? TriState::True : TriState::False;
    }
    /// A room's full name: every name starts with its mode.
    static std::string ModeQualifiedName(const std::string& text, const AssetRef<Game::GameMode>& mode);
    /// Where all meet who leave that room because nobody plays there: a room's name, without that of the
    /// mode. It is 1, and for who leaves a room with a number the next one, up to 5.
    static int MeetingPlace(const std::string& room);

  private:
    using Levels = std::vector<AssetRef<Level::LevelDefinition>>;
    using Texts = std::vector<std::string>;

    // --- A session: from connecting to being in a room ---
    static void Begin(const std::string& regionCode, const RoomRequest& request, StatusHandler handler,
                      CancellationToken cancellationToken);
    static void End();
    /// The session was cancelled, and notices it soon. Whoever wants the next one waits for that.
    static bool IsEnding() { return _isActive && _cancellationToken.IsCancelled(); }
    /// Runs the work of a session; a failure disconnects.
    static Task<> Run(std::function<Task<>()> work);
    /// Raises a cancellation; else tells how things stand.
    static void ReportStatus();
    /// Up to ten attempts, as long as the connection is what fails. Each has one, a new one if need be.
    static Task<> Retry(std::function<Task<>()> operation);
    static Task<> Connect();
    static Task<> ConnectToRegion(RegionRef server);
    static Realtime::Lobby Lobby();

    static Task<> CreateSession(std::shared_ptr<CreateRoomOptions> options);
    static Task<> FindSession(std::shared_ptr<RoomSearchFilter> filter);
    static Task<> JoinSession(std::shared_ptr<JoinRoomRequest> request);

    // --- Steps inside of a session ---
    static Task<> SearchOrCreate(std::shared_ptr<RoomSearchFilter> request);
    /// From a room in which nobody plays. False when there is no place for him.
    static Task<bool> MeetOthers(std::shared_ptr<RoomSearchFilter> request);
    static Task<bool> JoinRandomRoom(AssetRef<Game::GameMode> gameMode, std::string filter,
                                     Texts expectedPlayers);
    /// With a filter, a room that it fits is as good, and so is one of that name. True when somebody else has
    /// made the room that he is in now.
    static Task<bool> CreateRoom(AssetRef<Game::GameMode> gameMode, Levels levels, Texts expectedPlayers,
                                 TriState sandboxFilter, std::string roomName, RoomAccess gameType,
                                 int32_t sessionId, std::string unlessFound = "");
    static Task<> JoinRoom(std::string roomName, Texts expectedPlayers);
    /// Waits a little for a second player; whether there is one.
    static Task<bool> WaitForPlayers();
    static void CheckPrivateRoomAccess(const JoinRoomRequest& request);
    /// Leaves the room again when the player may not stay.
    static Task<bool> IsAdmitted();
    enum class Admission { Accepted, Rejected, Unplayable, Unanswered };
    /// The service may be away for a moment. The rooms of one search wait for it for some seconds, all
    /// together.
    static Task<Admission> CheckAdmission();
    /// The search goes on when the connection to a room is lost before the player was admitted.
    static void CheckInRoom();
    static Task<> LeaveRejectedRoom(Admission reason);

    static inline bool _isActive = false;
    static inline std::optional<double> _unansweredSince;  // by the service that admits players
    static inline std::string _lobbyName;
    static inline CancellationToken _cancellationToken;
    static inline RegionRef _region;
    static inline StatusHandler _statusHandler;
};

}  // namespace Vornhelm::Tarnwick
