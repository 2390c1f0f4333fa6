#include "tarnwick/game/state/CompanyWatch.h"

#include <algorithm>

#include "engine/scene/Clock.h"
#include "realtime/Times.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Game::State {

namespace {

/// Somebody of his party is here, or on his way.
bool IsWithFriends() {
    const Ref<Skerrow> service = Skerrow::Instance();
    if (!service) return false;
    Realtime::Texts others = RoomService::CurrentRoom().expectedUsers;
    for (const RoomPlayer& player : RoomService::Players()) {
        if (!player->IsLocal()) others.push_back(player->UserId());
    }
    return std::ranges::any_of(others, [&](const std::string& id) { return service->IsInOwnLobby(id); });
}

}  // namespace

void CompanyWatch::Begin() {
    _waitsSince = _fightsSince = Clock::Time();
}

void CompanyWatch::Tick(GameController& match) {
    const Realtime::Room& room = RoomService::CurrentRoom();
    if (!RoomProps::IsPublic(room)) return;
    const bool isAlone = room.players.size() == 1;
    const bool wasAlone = std::exchange(_isAlone, isAlone);
    if (isAlone != wasAlone || IsBusy(match, isAlone)) Begin();
    // Who has left such a match has more patience where he meets the others who did. So in the end everybody
    // is fast enough for him.
    const float patience = isAlone ? Patience : Patience * float(RoomClient::MeetingPlace(room.name));
    // Without anybody elsewhere he waits for the slowest phone.
    if (!RoomClient::HasOthersElsewhere() || Clock::Time() - _waitsSince <= patience) return;
    match.ClaimEarnings();
    GameManager::Instance()->JoinOthers();
}

bool CompanyWatch::IsBusy(const GameController& match, bool isAlone) {
    // With company, others wait for him until he has chosen his side. What he writes or sets up afterwards
    // would be lost.
    const bool hasChosen = PlayerProps::HasTeam(GameController::GetLocalRoomPlayer());
    return IsWithFriends() || (hasChosen ? match.Controls()->IsInputLocked() : !isAlone);
}

void CompanyWatch::TickInFight(GameController& match) {
    constexpr float longestDeath = 10;                             // seconds
    constexpr float patience = Realtime::LongestLoading / 1000.f;  // his phone may have rung
    if (RoomService::Players().size() == 1) return Tick(match);
    // To take a place, nobody has to choose a side.
    RoomPlayers others = RoomService::Players();
    std::erase_if(others, [](const RoomPlayer& player) {
        return PlayerProps::GetTeam(player) == GameController::LocalTeam();
    });
    const double now = Clock::Time();
    if (!std::ranges::all_of(others, &Player::PlayerPropertyKeys::IsDead)) {
        Begin();
        End();
        return;
    }
    // Not after each kill: who leaves while he looks for other rooms is never led back into this one.
    if (now - _fightsSince <= longestDeath) return;
    match.FillEmptyTeam();
    if (!RoomProps::IsPublic(RoomService::CurrentRoom())) return;
    const bool hasOthersElsewhere = RoomClient::HasOthersElsewhere();
    if (!hasOthersElsewhere || match.Controls()->IsInputLocked()) _waitsSince = now;
    if (now - _waitsSince <= patience) return;
    match.ClaimEarnings();
    GameManager::Instance()->JoinOthers();
}

void CompanyWatch::End() {
    RoomService::Client().SetWantedRooms({});
}

}  // namespace Vornhelm::Tarnwick::Game::State
