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

namespace Vornhelm::Tarnwick::Game::State {

void CompanyWatch::Begin() {
    _lastCompany = _missesSince = Clock::Time();
}

void CompanyWatch::Tick(GameController& match) {
    constexpr float patience = 10;  // seconds: a friend may be on his way to him
    // A phone may load for half a minute, and lose its connection meanwhile. Who has chosen no side by then,
    // or the same one and does not go over, may never do it.
    constexpr float patienceWithNewcomers = Realtime::LongestLoading / 1000.f;
    const Realtime::Room& room = RoomService::CurrentRoom();
    if (!RoomProps::IsPublic(room)) return;
    const bool hasChosen = PlayerProps::HasTeam(GameController::GetLocalRoomPlayer());
    const bool isAlone = room.players.size() == 1 && room.expectedUsers.empty();
    // What he writes or sets up meanwhile would be lost.
    const bool isBusy = hasChosen && match.Controls()->IsInputLocked();
    const bool hasOthersElsewhere = RoomClient::HasOthersElsewhere();

    const float now = Clock::Time();
    if (isBusy || !isAlone) _lastCompany = now;
    if (isBusy || !hasChosen || !hasOthersElsewhere) _missesSince = now;
    const bool isPatient = now - _lastCompany <= patience && now - _missesSince <= patienceWithNewcomers;
    if (!hasOthersElsewhere || isPatient) return;
    match.ClaimEarnings();
    GameManager::Instance()->JoinOthers();
}

void CompanyWatch::TickInFight(GameController& match) {
    constexpr float longestDeath = 10;  // seconds
    // To take a place, nobody has to choose a side. And there may be no others any more.
    RoomPlayers others = RoomService::Players();
    std::erase_if(others, [](const RoomPlayer& player) {
        return PlayerProps::GetTeam(player) == GameController::LocalTeam();
    });
    const bool areDead = std::ranges::all_of(others, &Player::PlayerPropertyKeys::IsDead);
    if (!areDead) {
        Begin();
        End();
    } else if (Clock::Time() - _missesSince > longestDeath) {
        // Not after each kill: who leaves while he looks for other rooms is never led back into this one.
        Tick(match);
    }
}

void CompanyWatch::End() {
    RoomService::Client().SetWantedRooms({});
}

}  // namespace Vornhelm::Tarnwick::Game::State
