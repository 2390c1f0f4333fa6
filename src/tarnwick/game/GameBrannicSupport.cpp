#include "tarnwick/game/GameBrannicSupport.h"

#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/services/StatsService.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/MatchEventArgs.h"
#include "tarnwick/game/PlayerStatsCollector.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameBrannicSupport)

void GameBrannicSupport::WhenCreated() {
    if (RoomProps::GetRoomAccess(RoomService::CurrentRoom()) == RoomAccess::Public) {
        GetObject()->AddComponent<PlayerStatsCollector>();
    }
    GameController::Instance()->MatchClosing().AddListener(
        {this, [this](const MatchClosingArgs&) { OnMatchClosing(); }});
}

void GameBrannicSupport::OnMatchClosing() {
    using namespace Brannic;
    if (!BrannicClient::IsInitialized() || !BrannicClient::Instance()->IsConnected()) return;
    // The match goes on leaving only when this returns; a service that does not answer cannot hold it up.
    constexpr auto patience = std::chrono::seconds(1);
    const Task<> storing = StatsService::Instance()->StoreStatsAsync();
    if (!storing.Wait(patience)) Log::Of<GameBrannicSupport>().Error("the statistics are not stored yet");
}

}  // namespace Vornhelm::Tarnwick::Game
