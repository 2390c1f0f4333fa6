#include "tarnwick/game/GameBrannicSupport.h"

#include "engine/runtime/Journal.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/services/StatsService.h"
#include "tarnwick/core/MainThreadScheduler.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/MatchEventArgs.h"
#include "tarnwick/game/MessagesSupport.h"
#include "tarnwick/game/PlayerStatsCollector.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameBrannicSupport)

using namespace Brannic;

namespace {

/// Nobody awaits this, so a backend that does not answer cannot hold up a player who leaves. Statistics that
/// it has not accepted are sent with the next ones.
Task<> StoreStatistics() {
    try {
        co_await StatsService::Instance()->StoreStatsAsync();
    } catch (const Error& error) {
        Journal::Info("the statistics are not stored yet: " + error.Message());
    }
}

}  // namespace

void GameBrannicSupport::WhenCreated() {
    if (RoomProps::IsPublic(RoomService::CurrentRoom())) {
        GetObject()->AddComponent<PlayerStatsCollector>();
    }
    GetObject()->AddComponent<MessagesSupport>();
    GameController::Instance()->MatchClosing().AddListener(
        {this, [this](const MatchClosingArgs&) { OnMatchClosing(); }});
    if (!BrannicClient::IsInitialized()) return;
    // The client calls this on its connection's thread, where the scene must not be touched.
    _connectionLost = [handler = Engine::Action<>(this, &GameBrannicSupport::Reconnect)] {
        MainThreadScheduler::UpdateScheduler().Context()->Post(handler);
    };
    BrannicClient::Instance()->ConnectionFailed.Add(_connectionLost);
    // The connection may have been lost since the last match.
    if (!BrannicClient::Instance()->IsConnected()) Reconnect();
}

void GameBrannicSupport::WhenDestroyed() {
    if (BrannicClient::IsInitialized()) BrannicClient::Instance()->ConnectionFailed.Remove(_connectionLost);
}

void GameBrannicSupport::Reconnect() {
    if (!_reconnecting && IsActiveAndEnabled()) _reconnecting = StartRoutine(ReconnectRoutine());
}

Routine GameBrannicSupport::ReconnectRoutine() {
    constexpr float pause = 15;
    const auto client = BrannicClient::Instance();
    while (true) {
        const Task<> attempt = client->ConnectAsync();
        while (!attempt.IsCompleted()) co_yield Wait::Seconds(1);
        if (client->IsConnected()) co_return;
        co_yield Wait::Seconds(pause);
    }
}

void GameBrannicSupport::OnMatchClosing() {
    StopAllRoutines();
    if (!BrannicClient::IsInitialized() || !BrannicClient::Instance()->IsConnected()) return;
    Detach(StoreStatistics());
}

}  // namespace Vornhelm::Tarnwick::Game
