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

void CompanyWatch::Begin() {
    _waitsSince = _fightsSince = Clock::Time();
}

void CompanyWatch::Tick(GameController& match) {
    const Realtime::Room& room = RoomService::CurrentRoom();
    if (!RoomProps::IsPublic(room)) return;
    const bool hasChosen = PlayerProps::HasTeam(GameController::GetLocalRoomPlayer());
    const bool isAlone = room.players.size() == 1;
    const Ref<Skerrow> service = Skerrow::Instance();
    const bool isWithFriends = isAlone ? !room.expectedUsers.empty() : service && service->IsInLobby();
    // What he writes or sets up meanwhile would be lost. And with company, others wait for him until he has
    // chosen his side.
    const bool isBusy = isWithFriends || (hasChosen ? match.Controls()->IsInputLocked() : !isAlone);
    const bool hasOthersElsewhere = RoomClient::HasOthersElsewhere();
    if (isBusy || isAlone != std::exchange(_isAlone, isAlone)) _waitsSince = Clock::Time();
    if (Clock::Time() - _waitsSince <= Patience) return;
    if (isAlone && !hasOthersElsewhere) return;
    match.ClaimEarnings();
    if (isAlone) {
        GameManager::Instance()->JoinOthers();
    } else {
        GameManager::Instance()->LeaveSilentMaster();
    }
}

void CompanyWatch::TickInFight(GameController& match) {
    constexpr float longestDeath = 10;  // seconds
    constexpr float patienceWithCompany = Realtime::LongestLoading / 1000.f;  // his phone may have rung
    // To take a place, nobody has to choose a side. And there may be no others any more.
    RoomPlayers others = RoomService::Players();
    std::erase_if(others, [](const RoomPlayer& player) {
        return PlayerProps::GetTeam(player) == GameController::LocalTeam();
    });
    const float now = Clock::Time();
    if (!std::ranges::all_of(others, &Player::PlayerPropertyKeys::IsDead)) {
        Begin();
        End();
        return;
    }
    // Not after each kill: who leaves while he looks for other rooms is never led back into this one.
    if (now - _fightsSince <= longestDeath || !RoomProps::IsPublic(RoomService::CurrentRoom())) return;
    const bool hasOthersElsewhere = RoomClient::HasOthersElsewhere();
    if (!hasOthersElsewhere || match.Controls()->IsInputLocked()) _waitsSince = now;
    const bool isAlone = RoomService::Players().size() == 1;
    if (now - _waitsSince <= (isAlone ? Patience : patienceWithCompany)) return;
    match.ClaimEarnings();
    GameManager::Instance()->JoinOthers();
}

void CompanyWatch::End() {
    RoomService::Client().SetWantedRooms({});
}

}  // namespace Vornhelm::Tarnwick::Game::State
