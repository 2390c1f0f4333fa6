#pragma once

#include "realtime/Client.h"
#include "realtime/LobbyFilter.h"
#include "tarnwick/game/MatchResults.h"
#include "tarnwick/game/search/RoomRequests.h"

namespace Vornhelm::Tarnwick::Game {

/// What all players of a room must agree on, in the room's table of properties.
///
/// Get… and Has… read this client's copy. Write… puts a value into a table of changes, which its caller
/// sends; only the master client does. Absent values read as the default that is named, or raise
/// InvalidOperationError where there is none.
class RoomProps {
  public:
    using Room = Realtime::Room;
    using Table = Realtime::Table;

    // --- The room itself; set when it is created. The first four are what searches can ask for. ---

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
    /// Searches lead strangers into it, and only such matches bring anything.
    static bool IsPublic(const Room& room) { return GetRoomAccess(room) == RoomAccess::Public; }
    static int32_t GetSessionId(const Room& room);  // 0

    // --- The state of the match; times are the room service's, in seconds ---

    /// No match lasts for so long: a time that is farther away is none.
    static constexpr double LongestTime = 1e6;
    static constexpr const char* StateStartTimeKey = "stateStart";
    static uint8_t GetStateId(const Room& room);  // 0, also for what is no state
    static void WriteStateId(Table& changes, uint8_t id);
    static double GetStateStartTime(const Room& room);  // now
    static void WriteStateStartTime(Table& changes, double time);

    // --- Points and rounds ---

    static std::string TeamScoreKey(Team team);
    static int32_t GetTeamScore(const Room& room, Team team);  // 0
    static void WriteTeamPoint(Table& changes, Team team);
    /// Sends at once.
    static void AddTeamPoint(const Room& room, Team team);
    static int32_t GetConsecutiveLosses(const Room& room, Team team);  // 0
    /// One more for the loser, none any more for the other team.
    static void WriteConsecutiveLoss(Table& changes, Team losingTeam);
    static int32_t GetRoundNumber(const Room& room);  // 0
    static void WriteRoundNumber(Table& changes, int32_t number);
    static double GetRoundStartTime(const Room& room);  // now
    static void WriteRoundStartTime(Table& changes, double time);

    // --- Results ---

    /// Who has left since is none in it.
    static WinTeam GetWinTeam(const Room& room);
    static void WriteWinTeam(Table& changes, const WinTeam& winTeam);
    static bool HasFinalWinTeam(const Room& room);
    static FinalWinTeam GetFinalWinTeam(const Room& room);
    static void WriteFinalWinTeam(Table& changes, const FinalWinTeam& winTeam);
    /// Copies of all players with their properties, which stay when the real ones leave.
    static RoomPlayers GetFinalPlayers(const Room& room);
    static void WriteFinalPlayers(Table& changes, const RoomPlayers& players);
    /// Taken from the final players.
    static WinPlayers GetWinPlayers(const Room& room);
    static void WriteWinPlayers(Table& changes, const WinPlayers& winPlayers);
    static RoomPlayer GetMatchMvp(const Room& room);  // none, also when he has left
    static void WriteMatchMvp(Table& changes, const RoomPlayer& player);

    /// The room in which the players meet again.
    static std::string GetNextRoomName(const Room& room);
    static void WriteNextRoomName(Table& changes, const std::string& name);
};

}  // namespace Vornhelm::Tarnwick::Game
