#include "tarnwick/game/deathmatch/DeathmatchController.h"

#include <algorithm>

#include "engine/scene/Clock.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/GameStateMachine.h"
#include "tarnwick/game/state/MatchRunningState.h"
#include "tarnwick/game/state/StartingState.h"
#include "tarnwick/game/state/StatisticsState.h"
#include "tarnwick/game/state/WaitingForPlayersState.h"
#include "tarnwick/game/state/WarmupState.h"
#include "tarnwick/game/state/WinnersState.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/game/ui/buy/WeaponBuyButton.h"
#include "tarnwick/game/ui/buy/WeaponBuyView.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/level/SpawnZone.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Game::Deathmatch {

using Inventory::GunCategory;
using Inventory::WeaponId;
using Inventory::WeaponIdExtension;
using Inventory::WeaponManager;
using State::StateIds;

FIELDS(DeathmatchSoundEvents, _killSound)
FIELDS(DeathmatchController, _warmupDuration, _startingDuration, _deathMatchDuration, _winnersDuration,
       _statisticsDuration, _levelUpDuration, _respawnTime, _weaponBuyDuration, _untouchableDuration,
       _defaultPistolId, _deathmatchSoundEvents)

// --- Set-up ---

void DeathmatchController::SetupManagers() {
    GameController::SetupManagers();
    WeaponManager::Instance()->SetFixedReserve(true);
}

void DeathmatchController::SetupSounds() {
    GameController::SetupSounds();
    CreateSoundEvent(_deathmatchSoundEvents.KillSound());
}

void DeathmatchController::SetupViews() {
    GameController::SetupViews();
    _teamGameStatsView->Show();
    _teamGameStatsView->SetTimeVisible(false);
    _weaponBuyView->SetTimeLeftTitle(LocalizationTerms::Deathmatch::Text1().value_or(""));
}

State::GameStateFactory DeathmatchController::CreateStateFactory() {
    return State::GameStateFactory::CreateWithoutRounds();
}

void DeathmatchController::SetupStateMachine(State::GameStateMachine& machine) {
    machine.AddState(std::make_shared<State::WaitingForPlayersState>());
    machine.AddState(std::make_shared<State::WarmupState>(_warmupDuration));
    machine.AddState(std::make_shared<State::StartingState>(_startingDuration));
    machine.AddState(std::make_shared<State::MatchRunningState>(_deathMatchDuration));
    machine.AddState(std::make_shared<State::TeamWinnersState>(
        _winnersDuration, LocalizationTerms::Category4::Text1().value_or("{0}")));
    machine.AddState(std::make_shared<State::StatisticsState>(_statisticsDuration));
    AddEndStates(machine, _levelUpDuration);
}

void DeathmatchController::OnStateMachineStarted() {
    GameController::OnStateMachineStarted();
    RefreshTeamScores();
}

// --- Spawning ---

void DeathmatchController::InstantiatePlayer(Team team, const SpawnPoint& spawnPoint) {
    Player::PlayerManager::Instance()->InstantiateLocalPlayer(
        team, spawnPoint.Position(), spawnPoint.Rotation(), 100, 100, true, true, _untouchableDuration);
}

void DeathmatchController::OnLocalPlayerInstantiated(const PlayerRef& player) {
    GameController::OnLocalPlayerInstantiated(player);
    if (!LocalPlayer()) return;  // the match was decided or left in the meantime
    GiveWeapon(PistolId());
    GiveWeapon(PrimaryId());
    _buyTimeRoutine.Stop();
    _buyTimeRoutine = StartRoutine(BuyTimeRoutine());
    CancelSpawnProtectionAfter(_untouchableDuration);
}

void DeathmatchController::OnLocalPlayerDestroyed(const PlayerRef& player) {
    GameController::OnLocalPlayerDestroyed(player);
    _buyTimeRoutine.Stop();
}

void DeathmatchController::OnPlayerInput(const Player::PlayerInputSnapshot& input) {
    const bool acts =
        input.Jump || input.Fire || !Approximately(input.MoveX, 0) || !Approximately(input.MoveY, 0);
    if (acts && !_spawnProtectionCancelled) CancelSpawnProtection();
}

// --- Weapons ---

WeaponId DeathmatchController::PrimaryId() {
    if (!_primaryWeaponId) {
        _primaryWeaponId = WeaponManager::Instance()->RandomGunId(
            {GunCategory::Heavy, GunCategory::Rifels, GunCategory::Smg});
    }
    return *_primaryWeaponId;
}

void DeathmatchController::BuyWeapon(const Inventory::WeaponParameters& weapon) {
    GameController::BuyWeapon(weapon);
    const WeaponId id = weapon.Id();
    if (WeaponIdExtension::GetSlot(id) == WeaponIdExtension::PrimarySlot) _primaryWeaponId = id;
    if (WeaponIdExtension::GetSlot(id) == WeaponIdExtension::PistolSlot) _pistolWeaponId = id;
}

float DeathmatchController::BuyTimeLeft() const {
    return _weaponBuyDuration - (Clock::Time() - _spawnTime);
}

bool DeathmatchController::IsWeaponBuyOpen() const {
    return BuyTimeLeft() > 0;
}

Routine DeathmatchController::BuyTimeRoutine() {
    _weaponBuyButton->Show();
    while (IsWeaponBuyOpen()) {
        _weaponBuyView->SetTimeLeft(BuyTimeLeft());
        co_yield Wait::Seconds(0.1f);
    }
    _weaponBuyButton->Hide();
    _weaponBuyView->Hide();
}

// --- Kills and team scores ---

void DeathmatchController::OnPlayerKilled(const HitRecord& hit) {
    GameController::OnPlayerKilled(hit);
    PlayerProps::AddScore(GetLocalRoomPlayer(), 1);
    AddTeamScoreForKill(hit);
    PlaySoundEvent(_deathmatchSoundEvents.KillSound());
}

void DeathmatchController::OnOtherPlayerKill(const HitRecord& hit) {
    AddTeamScoreForKill(hit);
}

void DeathmatchController::AddTeamScoreForKill(const HitRecord& hit) {
    const Team team = PlayerProps::GetTeam(hit.Shooter);
    if (CurrentStateId() != StateIds::Running || team == Team::None) return;
    _teamScores.At(team)++;
    WriteTeamScores();
}

void DeathmatchController::WriteTeamScores() {
    const Realtime::Room& room = RoomService::CurrentRoom();
    // Check the room's state, not the local one: this client may already have sent the final result.
    if (!RoomService::Client().IsMaster() || RoomProps::GetStateId(room) != StateIds::Running) return;
    Realtime::Table changes;
    for (const auto& [team, score] : _teamScores) {
        if (score > RoomProps::GetTeamScore(room, team)) {
            changes.Set(RoomProps::TeamScoreKey(team), score);
        }
    }
    if (!changes.IsEmpty()) RoomService::Client().SetRoomProperties(changes);
}

void DeathmatchController::RefreshTeamScores() {
    for (const Team team : {Team::Ct, Team::Tr}) {
        const int score = RoomProps::GetTeamScore(RoomService::CurrentRoom(), team);
        _teamScores.Set(team, std::max(_teamScores.At(team), score));
    }
    ShowTeamScores();
}

// --- Deaths ---

Routine DeathmatchController::CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) {
    co_yield ShowKillerRoutine(hit, takenDamage, givenDamage);
    co_yield CreateSuicideRoutine();
}

Routine DeathmatchController::CreateSuicideRoutine() {
    co_yield Wait::Seconds(_respawnTime);
    SpawnPlayer();
}

}  // namespace Vornhelm::Tarnwick::Game::Deathmatch
