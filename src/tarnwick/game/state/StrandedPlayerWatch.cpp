#include "tarnwick/game/state/StrandedPlayerWatch.h"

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

/// Whether another member of the player's party is here or expected.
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

void StrandedPlayerWatch::Begin() {
    _waitStartTime = _lastOpponentTime = Clock::Time();
}

void StrandedPlayerWatch::Tick(GameController& match) {
    const Realtime::Room& room = RoomService::CurrentRoom();
    if (!RoomProps::IsPublic(room)) return;
    const bool isAlone = room.players.size() == 1;
    const bool wasAlone = std::exchange(_isAlone, isAlone);
    if (isAlone != wasAlone || MustStay(match, isAlone)) Begin();
    // Players who leave because nobody plays meet in numbered rooms. They wait longer in each of the first
    // four, so that even the slowest player has enough time to choose a team.
    const float waitLimit = isAlone ? WaitLimit : WaitLimit * float(RoomClient::MeetingRoomNumber(room.name));
    // If there are no players in other rooms, wait even for the slowest phone.
    if (!RoomClient::HasPlayersInOtherRooms() || Clock::Time() - _waitStartTime <= waitLimit) return;
    match.ClaimEarnings();
    GameManager::Instance()->JoinAnotherMatch();
}

bool StrandedPlayerWatch::MustStay(const GameController& match, bool isAlone) {
    // Until the player has chosen a team, others may be waiting for that choice. Later, locked input may mean
    // that the player is writing a message or changing settings, which leaving would discard.
    const bool hasChosen = PlayerProps::HasTeam(GameController::GetLocalRoomPlayer());
    return IsWithFriends() || (hasChosen ? match.Controls()->IsInputLocked() : !isAlone);
}

void StrandedPlayerWatch::TickInFight(GameController& match) {
    constexpr float maxRespawnTime = 10;                            // seconds
    constexpr float waitLimit = Realtime::MaxLoadingTime / 1000.f;  // an opponent may be taking a phone call
    if (RoomService::Players().size() == 1) return Tick(match);
    // Opponents, and players without a team, who take up a place.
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
    // Don't look for other rooms after every kill: if a player leaves when there is a better one, the server
    // hides this room from their searches.
    if (now - _lastOpponentTime <= maxRespawnTime) return;
    match.FillEmptyTeam();
    if (!RoomProps::IsPublic(RoomService::CurrentRoom())) return;
    const bool hasPlayersInOtherRooms = RoomClient::HasPlayersInOtherRooms();
    if (!hasPlayersInOtherRooms || match.Controls()->IsInputLocked()) _waitStartTime = now;
    if (now - _waitStartTime <= waitLimit) return;
    match.ClaimEarnings();
    GameManager::Instance()->JoinAnotherMatch();
}

void StrandedPlayerWatch::End() {
    RoomService::Client().SetWantedRooms({});
}

}  // namespace Vornhelm::Tarnwick::Game::State
