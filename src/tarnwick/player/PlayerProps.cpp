#include "tarnwick/player/PlayerProps.h"

#include <algorithm>

#include "realtime/Times.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerRowComparer.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

using Player::PlayerPropertyKeys;

constexpr float PingInterval = Realtime::PingInterval / 1000.f;
const bool isUnsent = RoomService::AddUnsentKeys({PlayerProps::DamageKey});

int Count(const RoomPlayer& player, const char* key) {
    return PlayerPropertyKeys::Get(player, key, 0);
}

template <class Test>
RoomPlayers Filter(const RoomPlayers& players, Test test) {
    RoomPlayers kept;
    std::copy_if(players.begin(), players.end(), std::back_inserter(kept), test);
    return kept;
}

}  // namespace

void PlayerProps::Send(const RoomPlayer& player, const char* key, const Realtime::Value& value) {
    RoomService::Client().SetPlayerProperties(player, {{key, value}});
}

// --- Teams ---

Team PlayerProps::GetTeam(const RoomPlayer& player) {
    const Team team = PlayerPropertyKeys::Get(player, TeamKey, Team::None);
    return team == Team::Tr || team == Team::Ct ? team : Team::None;
}
void PlayerProps::SetTeam(const RoomPlayer& player, Team team) {
    if (GetTeam(player) != team) Send(player, TeamKey, team);
}

RoomPlayers PlayerProps::FilterByTeam(const RoomPlayers& players, Team team, bool excludesLocal) {
    return Filter(players, [=](const RoomPlayer& player) {
        return GetTeam(player) == team && !(excludesLocal && player->IsLocal());
    });
}
RoomPlayers PlayerProps::FilterWithTeam(const RoomPlayers& players) {
    return Filter(players, &HasTeam);
}
int PlayerProps::CountTr(const RoomPlayers& players) {
    return int(std::count_if(players.begin(), players.end(), &IsTr));
}
int PlayerProps::CountCt(const RoomPlayers& players) {
    return int(std::count_if(players.begin(), players.end(), &IsCt));
}
bool PlayerProps::IsTeamEliminated(const RoomPlayers& players, Team team) {
    return std::none_of(players.begin(), players.end(), [=](const RoomPlayer& player) {
        return GetTeam(player) == team && !PlayerPropertyKeys::IsDead(player);
    });
}
RoomPlayers PlayerProps::SortByRank(const RoomPlayers& players) {
    return PlayerRowComparer().SortByRank(players);
}

// --- Counters ---

int PlayerProps::GetKills(const RoomPlayer& player) {
    return Count(player, KillsKey);
}
void PlayerProps::AddKill(const RoomPlayer& player) {
    Send(player, KillsKey, GetKills(player) + 1);
}
void PlayerProps::ResetKills(const RoomPlayer& player) {
    Send(player, KillsKey, 0);
}
int PlayerProps::GetDeaths(const RoomPlayer& player) {
    return Count(player, DeathsKey);
}
void PlayerProps::AddDeath(const RoomPlayer& player) {
    Send(player, DeathsKey, GetDeaths(player) + 1);
}
void PlayerProps::ResetDeaths(const RoomPlayer& player) {
    Send(player, DeathsKey, 0);
}
int PlayerProps::GetAssists(const RoomPlayer& player) {
    return Count(player, AssistsKey);
}
void PlayerProps::AddAssist(const RoomPlayer& player) {
    Send(player, AssistsKey, GetAssists(player) + 1);
}
void PlayerProps::ResetAssists(const RoomPlayer& player) {
    Send(player, AssistsKey, 0);
}
int PlayerProps::GetRoundKills(const RoomPlayer& player) {
    return Count(player, RoundKillsKey);
}
void PlayerProps::AddRoundKill(const RoomPlayer& player) {
    Send(player, RoundKillsKey, GetRoundKills(player) + 1);
}
void PlayerProps::ResetRoundKills(const RoomPlayer& player) {
    Send(player, RoundKillsKey, 0);
}
int PlayerProps::GetRoundAssists(const RoomPlayer& player) {
    return Count(player, RoundAssistsKey);
}
void PlayerProps::AddRoundAssist(const RoomPlayer& player) {
    Send(player, RoundAssistsKey, GetRoundAssists(player) + 1);
}
void PlayerProps::ResetRoundAssists(const RoomPlayer& player) {
    Send(player, RoundAssistsKey, 0);
}
int PlayerProps::GetMoney(const RoomPlayer& player) {
    return Count(player, MoneyKey);
}
void PlayerProps::SetMoney(const RoomPlayer& player, int amount) {
    Send(player, MoneyKey, amount);
}
void PlayerProps::AddMoney(const RoomPlayer& player, int amount) {
    SetMoney(player, GetMoney(player) + amount);
}
int PlayerProps::GetMvpCount(const RoomPlayer& player) {
    return Count(player, MvpCountKey);
}
void PlayerProps::AddMvp(const RoomPlayer& player) {
    Send(player, MvpCountKey, GetMvpCount(player) + 1);
}
int PlayerProps::GetScore(const RoomPlayer& player) {
    return Count(player, ScoreKey);
}
void PlayerProps::AddScore(const RoomPlayer& player, int points) {
    Send(player, ScoreKey, GetScore(player) + points);
}
void PlayerProps::ResetScore(const RoomPlayer& player) {
    Send(player, ScoreKey, 0);
}

// --- The player's identity ---

PlayerProps::InventoryItemId PlayerProps::GetBadgeId(const RoomPlayer& player) {
    return PlayerPropertyKeys::Get(player, BadgeKey, InventoryItemId::None);
}
void PlayerProps::SetBadgeId(const RoomPlayer& player, InventoryItemId badgeId) {
    Send(player, BadgeKey, badgeId);
}
std::string PlayerProps::GetUid(const RoomPlayer& player) {
    return PlayerPropertyKeys::Get(player, UidKey, std::string());
}
void PlayerProps::SetUid(const RoomPlayer& player, const std::string& uid) {
    Send(player, UidKey, uid);
}
std::optional<Bytes> PlayerProps::GetAvatar(const RoomPlayer& player) {
    const Bytes jpeg = PlayerPropertyKeys::Get(player, AvatarKey, Bytes());
    return jpeg.empty() ? std::nullopt : std::optional(jpeg);
}
void PlayerProps::SetAvatar(const RoomPlayer& player, const Bytes& jpeg) {
    Send(player, AvatarKey, jpeg);
}
bool PlayerProps::IsSimulated(const RoomPlayer& player) {
    return PlayerPropertyKeys::Get(player, SimulatedKey, false);
}
void PlayerProps::SetSimulated(const RoomPlayer& player, bool isSimulated) {
    Send(player, SimulatedKey, isSimulated);
}

int PlayerProps::GetPing(const RoomPlayer& player) {
    return Count(player, PingKey);
}

Routine PlayerProps::UpdatePingRoutine() {
    while (true) {
        Realtime::Client& client = RoomService::Client();
        if (!client.IsConnected()) co_yield Wait::Seconds(PingInterval);
        Send(client.LocalPlayer(), PingKey, client.RoundTripTime());
        co_yield Wait::Seconds(PingInterval);
    }
}

// --- Damage ---

Realtime::TableRef PlayerProps::GetDamageTable(const RoomPlayer& player) {
    const Realtime::TableRef& properties = player->Properties();
    if (!(*properties)[DamageKey].Is<Realtime::TableRef>()) properties->Put(DamageKey, Realtime::MakeTable());
    return (*properties)[DamageKey].As<Realtime::TableRef>();
}
void PlayerProps::AddDamage(const RoomPlayer& victim, const RoomPlayer& attacker, int amount) {
    const int before = GetDamage(victim, attacker);
    GetDamageTable(victim)->Put(attacker->ActorNumber(), before + amount);
}
int PlayerProps::GetDamage(const RoomPlayer& victim, const RoomPlayer& attacker) {
    return GetDamageTable(victim)->Get(attacker->ActorNumber(), 0);
}
void PlayerProps::ClearDamage(const RoomPlayer& victim) {
    GetDamageTable(victim)->Clear();
}

RoomPlayer PlayerProps::FindAssistant(const RoomPlayer& victim, const RoomPlayer& killer, int minimumDamage) {
    const int32_t killerNumber = Realtime::ByActorNumber::NumberOf(killer);
    const int32_t* assistant = nullptr;
    int least = 0;
    const Realtime::TableRef table = GetDamageTable(victim);
    for (const auto& [key, value] : *table) {
        const int32_t* const attacker = key.As<int32_t>();
        const int damage = value.As<int32_t>();
        if (!attacker || *attacker == killerNumber || damage < minimumDamage) continue;
        if (*attacker == victim->ActorNumber()) continue;  // damage from the bomb counts as the victim's own
        if (assistant && damage >= least) continue;
        assistant = attacker;
        least = damage;
    }
    return assistant ? RoomService::Client().FindPlayer(*assistant) : nullptr;
}

}  // namespace Vornhelm::Tarnwick::Game
