#include "tarnwick/game/defuse/DefuseStatisticsState.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/weapons/bomb/BombManager.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

Realtime::Table DefuseStatisticsState::CreateStateProperties() {
    Realtime::Table properties = StatisticsState::CreateStateProperties();
    Inventory::Bomb::BombManager::Instance()->Clear();  // a planted bomb could explode during the results
    RoomProps::WriteFinalPlayers(properties, RoomService::Players());
    const Realtime::Room& room = RoomService::CurrentRoom();
    const int ct = RoomProps::GetTeamScore(room, Team::Ct), tr = RoomProps::GetTeamScore(room, Team::Tr);
    RoomProps::WriteFinalWinTeam(
        properties, ct == tr ? FinalWinTeam::Draw() : FinalWinTeam::ForTeam(ct > tr ? Team::Ct : Team::Tr));
    return properties;
}

void DefuseStatisticsState::Enter() {
    StatisticsState::Enter();
    Controller()->DestroyPlayer();
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
