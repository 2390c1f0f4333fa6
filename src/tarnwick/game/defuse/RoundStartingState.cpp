#include "tarnwick/game/defuse/RoundStartingState.h"

#include <algorithm>

#include "engine/scene/Clock.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/RandomExtensions.h"
#include "tarnwick/effects/SurfaceImpactsEmitter.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/defuse/BombRoomProps.h"
#include "tarnwick/game/defuse/DefuseController.h"
#include "tarnwick/game/ui/GameStateView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/bomb/BombManager.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

using Controls::PlayerControls;
using Inventory::Bomb::BombManager;

void RoundStartingState::Bind(const Ref<GameController>& controller) {
    _controller = controller.As<DefuseController>();
    _teamStats = controller->GetGameView()->GetView<TeamGameStatsView>();
    _stateView = controller->GetGameView()->GetView<GameStateView>();
}

Realtime::Table RoundStartingState::CreateStateProperties() {
    Realtime::Table properties = GameState::CreateStateProperties();
    RoomProps::WriteRoundNumber(properties, RoomProps::GetRoundNumber(RoomService::CurrentRoom()) + 1);
    RoomProps::WriteRoundStartTime(properties, RoomService::Client().ServerTime());
    BombManager::Instance()->Clear();
    Inventory::WeaponDropManager::Instance()->ClearAll();
    if (const RoomPlayer carrier = ChooseBombCarrier()) {
        BombRoomProps::SetBombCarrier(properties, carrier->ActorNumber());
    }
    return properties;
}

RoomPlayer RoundStartingState::ChooseBombCarrier() {
    RoomPlayers raiders = PlayerProps::FilterByTeam(RoomService::Players(), Team::Tr, false);
    std::erase_if(raiders, [](const RoomPlayer& player) { return player->IsInactive(); });
    if (std::ranges::any_of(raiders, &PlayerProps::IsNotSimulated)) {
        std::erase_if(raiders, &PlayerProps::IsSimulated);
    }
    return RandomExtensions::RandomElement(raiders);
}

void RoundStartingState::Enter() {
    Effects::SurfaceImpactsEmitter::Instance()->ClearDecals();
    _bombRequested = false;
    _waitStartTime = Clock::Time();
    _strandedPlayerWatch.Begin();
    PlayerProps::ResetRoundAssists(GameController::GetLocalRoomPlayer());
    PlayerProps::ResetRoundKills(GameController::GetLocalRoomPlayer());
    _teamStats->SetTimeVisible(true);
    _teamStats->SetCriticalTime(true);
    _stateView->SetText(LocalizationTerms::MatchHud::Text1().value_or(""));
    PlayerControls::Instance()->LockMovementAndFire(this);
    _controller->OnRoundStarting();
}

void RoundStartingState::Tick() {
    constexpr double turnLength = 5;  // seconds; by then, a change of teams has reached everybody
    const bool isReady = IsTimeOver() && GameController::BothTeamsHavePlayers();
    if (!isReady) _waitStartTime = Clock::Time();
    _teamStats->SetTime(RemainingTime());
    if (GameController::BothTeamsHavePlayers()) {
        _strandedPlayerWatch.Begin();
    } else {
        _strandedPlayerWatch.Tick(*_controller);
    }
    if (!IsTimeOver()) return;
    _stateView->SetShown(!isReady);
    _teamStats->SetTimeVisible(isReady);  // otherwise, everybody is waiting for players
    _controller->FillEmptyTeam(size_t(std::min((StateTime() - Duration()) / turnLength, 1e6)));
    RequestBombIfMissing();
}

void RoundStartingState::RequestBombIfMissing() {
    if (_bombRequested || BombManager::Instance()->HasBomb()) return;
    if (GameController::LocalTeam() != Team::Tr || !_controller->LocalPlayer()) return;
    BombManager::Instance()->CreateBombForLocalCarrier();
    _bombRequested = true;
}

bool RoundStartingState::IsFinished() {
    constexpr float bombTimeout = 10;  // seconds
    if (!IsTimeOver() || !GameController::BothTeamsHavePlayers()) return false;
    // Raiders who have put down their phones neither spawn nor take the bomb, and the others would stay
    // frozen forever. Let the round begin: the guards win it at once.
    return BombManager::Instance()->HasBomb() || Clock::Time() - _waitStartTime > bombTimeout;
}

void RoundStartingState::Leave() {
    State::StrandedPlayerWatch::End();
    PlayerControls::Instance()->UnlockMovementAndFire(this);
    _stateView->Hide();
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
