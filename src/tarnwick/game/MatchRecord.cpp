#include "tarnwick/game/MatchRecord.h"

#include <algorithm>
#include <fstream>

#include "engine/scene/Clock.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/StateIds.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/weapons/bomb/BombManager.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(MatchRecord)

namespace {

using State::StateIds;

constexpr float MaxPropertyDelay = 2;     // seconds that properties written by players may take to arrive
constexpr char ResultsKey[] = "results";  // when the master client asked for the results

std::string DescribeBomb() {
    if (!Inventory::Bomb::BombManager::HasInstance()) return "";
    const auto bomb = Inventory::Bomb::BombManager::Instance();
    if (!bomb->HasBomb()) return " no bomb;";
    if (bomb->IsDefused()) return " bomb defused;";
    if (bomb->IsExploded()) return " bomb exploded;";
    if (bomb->IsBombPlanted()) return " bomb planted;";
    return Format(" bomb with {0};", bomb->CarrierActorNumber());
}

std::string DescribeGround() {
    if (!Inventory::WeaponDropManager::HasInstance()) return "";
    std::string text = " ground";
    for (const auto& drop : Inventory::WeaponDropManager::Instance()->ActiveDrops()) {
        text += Format(" {0}:{1}", drop->DropId(), drop->WeaponId());
    }
    return text + ";";
}

/// Returns nullopt if this client cannot know: its own player's life begins and ends a little earlier here
/// than on the other clients.
std::optional<int32_t> HealthOf(const RoomPlayer& player) {
    const int32_t health = Player::PlayerPropertyKeys::Health(player);
    // All other clients create and remove the character's object at the same point. It becomes visible a
    // little later, and not everywhere at once.
    const auto characters = SceneObject::FindAllAnywhere<Player::PlayerController>();
    const int32_t number = player->ActorNumber();
    const bool isThere = std::ranges::count(characters, number, &Player::PlayerController::PlayerId) > 0;
    // A game that was suspended while a round began already has its player's new character, but the others
    // still have the last one.
    if (player->IsLocal() && isThere != health > 0) return std::nullopt;
    return isThere ? health : 0;
}

std::string DescribeResults() {
    const Realtime::Room& room = RoomService::CurrentRoom();
    std::string text = Format("guards {0}, raiders {1};", RoomProps::GetTeamScore(room, Team::Ct),
                              RoomProps::GetTeamScore(room, Team::Tr));
    for (const RoomPlayer& player : room.players) {
        // The player may still be choosing a team.
        const bool hasPlayed = PlayerProps::GetKills(player) > 0 || PlayerProps::GetDeaths(player) > 0;
        if (!hasPlayed) continue;
        text += Format(" {0}: {1}, {2} kills, {3} deaths, {4} assists, {5} points, ${6}, {7} times best;",
                       player->ActorNumber(), PlayerProps::GetTeam(player), PlayerProps::GetKills(player),
                       PlayerProps::GetDeaths(player), PlayerProps::GetAssists(player),
                       PlayerProps::GetScore(player), PlayerProps::GetMoney(player),
                       PlayerProps::GetMvpCount(player));
    }
    return text;
}

}  // namespace

void MatchRecord::WhenCreated() {
    OnRoomJoined();
    RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(this));
    WriteMaster();
}
void MatchRecord::WhenDestroyed() {
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
}

void MatchRecord::OnRoomPropertiesChanged(const Realtime::TableRef& changes) {
    if (changes->Contains(ResultsKey)) WriteResults(changes->Get(ResultsKey, 0.0));
    // A client that has left the match is still told what it missed.
    if (!changes->Contains(RoomProps::StateKey) || !IsActiveAndEnabled()) return;
    // Read the changes, not the room: the master client's copy of the room may be further ahead.
    const uint8_t state = changes->Get(RoomProps::StateKey, StateIds::None);
    const std::string moment = Format("{0} round {1} state {2} since {3}", RoomService::CurrentRoom().name,
                                      RoomProps::GetRoundNumber(RoomService::CurrentRoom()), state,
                                      changes->Get(RoomProps::StateStartTimeKey, 0.0));
    // A client that was cut off while ending a state is told the current one again.
    if (std::exchange(_moment, moment) == moment) return;
    Write(moment, DescribeBomb() + DescribeGround());
    WriteHealth(moment, state);
    if (state < StateIds::Winners || !_end.empty()) return;
    _end = moment;
    StartRoutine(AskForResults());
}

void MatchRecord::OnRoomJoined() {
    _entryTime = Clock::Time();
}

void MatchRecord::WriteMaster() {
    const bool isMaster = RoomService::Client().IsMaster();
    Write(RoomService::CurrentRoom().name + (isMaster ? " master" : " no master"), "");
}

void MatchRecord::WriteHealth(const std::string& moment, uint8_t state) {
    // Before the fight, players are still spawning; after it, all characters are gone.
    const bool isFight = state > StateIds::Running && state <= StateIds::Winners;
    // A client that has just joined is still receiving everything that happened before.
    if (!isFight || Clock::Time() - _entryTime < MaxPropertyDelay) return;
    for (const RoomPlayer& player : RoomService::Players()) {
        const auto health = HealthOf(player);
        if (health) Write(Format("{0} health of {1}", moment, player->ActorNumber()), Format("{0}", *health));
    }
}

Routine MatchRecord::AskForResults() {
    co_yield Wait::Seconds(MaxPropertyDelay);
    Realtime::Client& client = RoomService::Client();
    if (client.IsMaster()) client.SetRoomProperties({{ResultsKey, client.ServerTime()}});
}

void MatchRecord::WriteResults(double askedAt) {
    if (_end.empty() || std::exchange(_hasResults, true)) return;
    // A client that was away may know more about its own player than others do, such as a recent death.
    const bool wasAway = RoomService::Client().ServerTime() - askedAt > MaxPropertyDelay / 2;
    if (!wasAway) Write(_end + " results", DescribeResults());
}

void MatchRecord::Write(const std::string& moment, const std::string& facts) {
    // Written in one piece, so that the lines of several clients do not mix.
    std::ofstream(_path, std::ios::app)
        << Format("{0} | {1} | {2}\n", moment, facts, RoomService::Client().LocalPlayer()->ActorNumber());
}

}  // namespace Vornhelm::Tarnwick::Game
