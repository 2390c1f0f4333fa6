#pragma once

#include "realtime/Client.h"
#include "realtime/LobbyFilter.h"
#include "tarnwick/game/MatchResults.h"
#include "tarnwick/game/search/RoomRequests.h"

namespace Vornhelm::Tarnwick::Game {

/// The state that all players of a room must agree on, stored in the room's properties.
///
/// Get… and Has… read this client's copy. Write… adds a value to a table of changes, which the caller sends;
/// only the master client does so. For missing values, getters return the default in their comment, or throw
/// InvalidOperationError if there is none.
class RoomProps {
  public:
    using Room = Realtime::Room;
    using Table = Realtime::Table;

    // --- The room itself. Only the state can change later. Searches can filter by the first four. ---

    static constexpr const char* GameModeKey = Realtime::PropertyKeys::Mode;
    static constexpr const char* LevelKey = Realtime::PropertyKeys::Level;
    static constexpr const char* StateKey = Realtime::PropertyKeys::State;
    static constexpr const char* SandboxKey = Realtime::PropertyKeys::Sandbox;
    static constexpr const char* RegionKey = Realtime::PropertyKeys::Region;
    static constexpr const char* AccessKey = Realtime::PropertyKeys::Access;
    static constexpr const char* SessionKey = Realtime::PropertyKeys::Session;

    static std::string GetGameModeName(const Room& room);
    static std::string GetLevelName(const Room& room);
    static std::string GetRegion(const Room& room);
    static TriState GetSandboxFlag(const Room& room);   // None
    static RoomAccess GetRoomAccess(const Room& room);  // Public
    /// Whether searches lead strangers into the room. Only such matches grant experience and rewards.
    static bool IsPublic(const Room& room) { return GetRoomAccess(room) == RoomAccess::Public; }
    static int32_t GetSessionId(const Room& room);  // 0

    // --- The state of the match; times are in seconds, on the room service's clock ---

    /// No match lasts this long: a time that is further away is invalid.
    static constexpr double MaxMatchDuration = 1e6;
    static constexpr const char* StateStartTimeKey = "stateStart";
    static uint8_t GetStateId(const Room& room);  // 0, also for an invalid value
    static void WriteStateId(Table& changes, uint8_t id);
    static double GetStateStartTime(const Room& room);  // now
    static void WriteStateStartTime(Table& changes, double time);

    // --- Points and rounds ---

    static std::string TeamScoreKey(Team team);
    static int32_t GetTeamScore(const Room& room, Team team);  // 0
    static void WriteTeamPoint(Table& changes, Team team);
    /// Sends the change at once.
    static void AddTeamPoint(const Room& room, Team team);
    static int32_t GetConsecutiveLosses(const Room& room, Team team);  // 0
    /// Adds a loss for one team and resets the other team's count.
    static void WriteConsecutiveLoss(Table& changes, Team losingTeam);
    static int32_t GetRoundNumber(const Room& room);  // 0
    static void WriteRoundNumber(Table& changes, int32_t number);
    static double GetRoundStartTime(const Room& room);  // now
    static void WriteRoundStartTime(Table& changes, double time);

    // --- Results ---

    /// The most valuable player is null if they have left since.
    static WinTeam GetWinTeam(const Room& room);
    static void WriteWinTeam(Table& changes, const WinTeam& winTeam);
    static bool HasFinalWinTeam(const Room& room);
    static FinalWinTeam GetFinalWinTeam(const Room& room);
    static void WriteFinalWinTeam(Table& changes, const FinalWinTeam& winTeam);
    /// Returns copies of all players and their properties, which remain when the players leave.
    static RoomPlayers GetFinalPlayers(const Room& room);
    static void WriteFinalPlayers(Table& changes, const RoomPlayers& players);
    /// Returns players from GetFinalPlayers.
    static WinPlayers GetWinPlayers(const Room& room);
    static void WriteWinPlayers(Table& changes, const WinPlayers& winPlayers);
    static RoomPlayer GetMatchMvp(const Room& room);  // null, also if the player has left
    static void WriteMatchMvp(Table& changes, const RoomPlayer& player);

    /// The room in which the players meet for the next match.
    static std::string GetNextRoomName(const Room& room);
    static void WriteNextRoomName(Table& changes, const std::string& name);
};

}  // namespace Vornhelm::Tarnwick::Game
