#include "tarnwick/game/RoomProps.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

using Realtime::Key;
using Realtime::MakeTable;
using Realtime::Table;
using Realtime::TableRef;
using Realtime::Value;

constexpr const char* RoundNumberKey = "round";
constexpr const char* RoundStartTimeKey = "roundStart";
constexpr const char* WinTeamKey = "winTeam";
constexpr const char* FinalWinTeamKey = "finalWinTeam";
constexpr const char* FinalPlayersKey = "finalPlayers";
constexpr const char* WinPlayersKey = "winPlayers";
constexpr const char* MatchMvpKey = "matchMvp";
constexpr const char* NextRoomNameKey = "nextRoom";

// Keys in the records of wins.
constexpr const char* MvpPlayerKey = "mvp";
constexpr const char* MvpCodeKey = "mvpCode";
constexpr const char* DrawKey = "draw";
constexpr const char* GiveUpKey = "giveUp";

constexpr size_t MaxPlayers = std::numeric_limits<uint8_t>::max();  // in a room

template <class T>
T GetRequired(const Table& table, const char* key) {
    const Value& value = table[key];
    if (value.IsNull()) throw InvalidOperationError(Format("the room has no property '{0}'", key));
    return value.As<T>();
}

/// Returns a time on the room's clock. Returns now if it is missing, not a number or out of range.
double TimeOrNow(const Realtime::Room& room, const char* key) {
    const Value& time = (*room.properties)[key];
    const double now = RoomService::Client().ServerTime();
    const bool isValid = time.Is<double>() && std::abs(time.As<double>() - now) < RoomProps::MaxMatchDuration;
    return isValid ? time.As<double>() : now;
}

std::string LossesKey(Team team) {
    return EnumName(team) + "Losses";
}

RoomPlayer Find(const RoomPlayers& players, int32_t actorNumber) {
    const auto found = std::find_if(players.begin(), players.end(), [=](const RoomPlayer& player) {
        return player->ActorNumber() == actorNumber;
    });
    return found == players.end() ? nullptr : *found;
}

}  // namespace

// --- The room itself ---

std::string RoomProps::GetGameModeName(const Room& room) {
    return GetRequired<std::string>(*room.properties, GameModeKey);
}
std::string RoomProps::GetLevelName(const Room& room) {
    return GetRequired<std::string>(*room.properties, LevelKey);
}
std::string RoomProps::GetRegion(const Room& room) {
    return GetRequired<std::string>(*room.properties, RegionKey);
}
TriState RoomProps::GetSandboxFlag(const Room& room) {
    return room.properties->Get(SandboxKey, TriState::None);
}
RoomAccess RoomProps::GetRoomAccess(const Room& room) {
    return room.properties->Get(AccessKey, RoomAccess::Public);
}
int32_t RoomProps::GetSessionId(const Room& room) {
    return room.properties->Get(SessionKey, 0);
}

// --- The state of the match ---

uint8_t RoomProps::GetStateId(const Room& room) {
    const Value& id = (*room.properties)[StateKey];
    return id.Is<uint8_t>() ? id.As<uint8_t>() : uint8_t(0);
}
void RoomProps::WriteStateId(Table& changes, uint8_t id) {
    changes.Set(StateKey, id);
}
double RoomProps::GetStateStartTime(const Room& room) {
    return TimeOrNow(room, StateStartTimeKey);
}
void RoomProps::WriteStateStartTime(Table& changes, double time) {
    changes.Set(StateStartTimeKey, time);
}

// --- Points and rounds ---

std::string RoomProps::TeamScoreKey(Team team) {
    return EnumName(team) + "Score";
}
int32_t RoomProps::GetTeamScore(const Room& room, Team team) {
    return room.properties->Get(TeamScoreKey(team), 0);
}
void RoomProps::WriteTeamPoint(Table& changes, Team team) {
    changes.Set(TeamScoreKey(team), GetTeamScore(RoomService::CurrentRoom(), team) + 1);
}
void RoomProps::AddTeamPoint(const Room& room, Team team) {
    RoomService::Client().SetRoomProperties({{TeamScoreKey(team), GetTeamScore(room, team) + 1}});
}
int32_t RoomProps::GetConsecutiveLosses(const Room& room, Team team) {
    return room.properties->Get(LossesKey(team), 0);
}
void RoomProps::WriteConsecutiveLoss(Table& changes, Team losingTeam) {
    const Team winner = TeamExtensions::Opposite(losingTeam);
    changes.Set(LossesKey(losingTeam), GetConsecutiveLosses(RoomService::CurrentRoom(), losingTeam) + 1);
    changes.Set(LossesKey(winner), 0);
}
int32_t RoomProps::GetRoundNumber(const Room& room) {
    return room.properties->Get(RoundNumberKey, 0);
}
void RoomProps::WriteRoundNumber(Table& changes, int32_t number) {
    changes.Set(RoundNumberKey, number);
}
double RoomProps::GetRoundStartTime(const Room& room) {
    return TimeOrNow(room, RoundStartTimeKey);
}
void RoomProps::WriteRoundStartTime(Table& changes, double time) {
    changes.Set(RoundStartTimeKey, time);
}

// --- Results ---

WinTeam RoomProps::GetWinTeam(const Room& room) {
    const auto record = GetRequired<TableRef>(*room.properties, WinTeamKey);
    return WinTeam(record->Get(PlayerProps::TeamKey, Team::None),
                   Find(room.players, record->Get(MvpPlayerKey, 0)), record->Get(MvpCodeKey, uint8_t(0)));
}
void RoomProps::WriteWinTeam(Table& changes, const WinTeam& winTeam) {
    const RoomPlayer& mvp = winTeam.GetMvpPlayer();
    changes.Set(WinTeamKey, MakeTable({{PlayerProps::TeamKey, winTeam.GetWinTeam()},
                                       {MvpPlayerKey, mvp ? mvp->ActorNumber() : 0},
                                       {MvpCodeKey, winTeam.GetMvpCode()}}));
}

bool RoomProps::HasFinalWinTeam(const Room& room) {
    return room.properties->Has(FinalWinTeamKey);
}
FinalWinTeam RoomProps::GetFinalWinTeam(const Room& room) {
    const auto record = GetRequired<TableRef>(*room.properties, FinalWinTeamKey);
    return FinalWinTeam(record->Get(DrawKey, false), record->Get(GiveUpKey, false),
                        record->Get(PlayerProps::TeamKey, Team::None));
}
void RoomProps::WriteFinalWinTeam(Table& changes, const FinalWinTeam& winTeam) {
    changes.Set(FinalWinTeamKey, MakeTable({{DrawKey, winTeam.IsDraw()},
                                            {GiveUpKey, winTeam.IsGiveUp()},
                                            {PlayerProps::TeamKey, winTeam.Team()}}));
}

RoomPlayers RoomProps::GetFinalPlayers(const Room& room) {
    const auto record = GetRequired<TableRef>(*room.properties, FinalPlayersKey);
    const int32_t localNumber = RoomService::Client().LocalPlayer()->ActorNumber();
    RoomPlayers players;
    for (const auto& [key, properties] : *record) {
        if (players.size() == MaxPlayers) break;  // a modified client may have written thousands
        const int32_t* const actorNumber = key.As<int32_t>();
        if (!actorNumber) throw InvalidCastError("a final player has the wrong key '" + ToText(key) + "'");
        players.push_back(std::make_shared<Realtime::Player>(*actorNumber, *actorNumber == localNumber,
                                                             properties.As<TableRef>()));
    }
    return players;
}
void RoomProps::WriteFinalPlayers(Table& changes, const RoomPlayers& players) {
    const TableRef record = MakeTable();
    for (const RoomPlayer& player : players) record->Set(player->ActorNumber(), player->AllProperties());
    changes.Set(FinalPlayersKey, record);
}

WinPlayers RoomProps::GetWinPlayers(const Room& room) {
    const auto places = GetRequired<Realtime::Ints>(*room.properties, WinPlayersKey);
    const RoomPlayers players = GetFinalPlayers(room);
    RoomPlayers winners;
    for (const int32_t actorNumber : places) {
        if (winners.size() == 3) break;  // there are only three places, however many are named
        const RoomPlayer winner = Find(players, actorNumber);
        if (!winner) throw InvalidOperationError(Format("winner {0} is not a final player", actorNumber));
        winners.push_back(winner);
    }
    return WinPlayers(winners);
}
void RoomProps::WriteWinPlayers(Table& changes, const WinPlayers& winPlayers) {
    Realtime::Ints places;
    for (const RoomPlayer& player : winPlayers.Players()) places.push_back(player->ActorNumber());
    changes.Set(WinPlayersKey, places);
}

RoomPlayer RoomProps::GetMatchMvp(const Room& room) {
    return Find(room.players, room.properties->Get(MatchMvpKey, 0));
}
void RoomProps::WriteMatchMvp(Table& changes, const RoomPlayer& player) {
    changes.Set(MatchMvpKey, player ? Value(player->ActorNumber()) : Value());
}

std::string RoomProps::GetNextRoomName(const Room& room) {
    return GetRequired<std::string>(*room.properties, NextRoomNameKey);
}
void RoomProps::WriteNextRoomName(Table& changes, const std::string& name) {
    changes.Set(NextRoomNameKey, name);
}

}  // namespace Vornhelm::Tarnwick::Game
