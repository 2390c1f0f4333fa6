#include "tarnwick/game/armsrace/ArmsRaceController.h"

#include "engine/audio/AudioClip.h"
#include "engine/drawing/Camera.h"
#include "tarnwick/effects/camera/HighlightEffect.h"
#include "tarnwick/game/armsrace/ArmsRaceLevelUpIndicator.h"
#include "tarnwick/game/armsrace/ArmsRaceNextWeaponIndicator.h"
#include "tarnwick/game/armsrace/ArmsRaceProps.h"
#include "tarnwick/game/armsrace/ArmsRaceRpcHelper.h"
#include "tarnwick/game/armsrace/ArmsRaceRunningState.h"
#include "tarnwick/game/state/GameStateMachine.h"
#include "tarnwick/game/state/StartingState.h"
#include "tarnwick/game/state/StatisticsState.h"
#include "tarnwick/game/state/WaitingForPlayersState.h"
#include "tarnwick/game/state/WarmupState.h"
#include "tarnwick/game/state/WinnersState.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/PersonalGameStatsView.h"
#include "tarnwick/game/ui/chat/AlertView.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/level/SpawnZone.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

using Inventory::WeaponId;
using Inventory::WeaponIdExtension;
using Player::PlayerManager;
using State::StateIds;
using Terms = LocalizationTerms::ArmsRace;

FIELDS(ArmsRaceWeapon, _id, _score)
FIELDS(ArmsRaceSoundEvents, _killSound)
FIELDS(ArmsRaceAudioClips, _levelUpClip)
FIELDS(ArmsRaceController, _warmupDuration, _startingDuration, _winnersDuration, _statisticsDuration,
       _levelUpTime, _respawnTime, _leaderSprite, _weapons, _untouchableTime, _audioClips,
       _armsRaceSoundEvents)

// --- Set-up ---

void ArmsRaceController::SetupCameras() {
    GameController::SetupCameras();
    _highlightEffect = _mainCamera->GetObject()->AddComponent<Effects::HighlightEffect>();
}

void ArmsRaceController::SetupManagers() {
    GameController::SetupManagers();
    Inventory::WeaponManager::Instance()->SetFixedReserve(true);
    // Everybody starts with this weapon.
    Inventory::WeaponManager::Instance()->Reserve(_weapons.at(0).Id(), MaxPlayers());
}

void ArmsRaceController::RegisterNetworkObjects(NetworkObjectPool& pool) {
    GameController::RegisterNetworkObjects(pool);
    pool.RegisterPrefab<ArmsRaceRpcHelper>();
}

void ArmsRaceController::SetupSounds() {
    GameController::SetupSounds();
    CreateSoundEvent(_armsRaceSoundEvents.KillSound());
}

void ArmsRaceController::SetupViews() {
    GameController::SetupViews();
    _levelUpIndicator = GetGameView()->GetView<ArmsRaceLevelUpIndicator>();
    _personalGameStatsView->SetShowScores(true);
    _personalGameStatsView->SetMarkLeaders(true);
    _personalGameStatsView->SetTimerVisible(false);
    _personalGameStatsView->Show();
    _statisticsView->SetCtScore(0);
    _statisticsView->SetTrScore(0);
    _statisticsView->SetScoresActive(false);  // teams don't score here
}

std::shared_ptr<const PlayerRowComparer> ArmsRaceController::CreatePlayerComparer() const {
    return std::make_shared<ArmsRacePlayerComparer>();
}

std::vector<Ref<Tarnwick::Controls::IHudComponent>> ArmsRaceController::GetHudComponents() const {
    auto components = GameController::GetHudComponents();
    const auto nextWeapon = GetGameView()->GetView<ArmsRaceNextWeaponIndicator>();
    nextWeapon->SetController(const_cast<ArmsRaceController*>(this));
    components.push_back(nextWeapon);
    return components;
}

Routine ArmsRaceController::SceneObjectsRoutine() {
    co_yield GameController::SceneObjectsRoutine();
    co_yield ArmsRaceRpcHelper::InstantiationRoutine({});
    ArmsRaceRpcHelper::Instance()->SetLevelUpHandler({this, &ArmsRaceController::OnLevelUp});
    ArmsRaceRpcHelper::Instance()->SetLevelDownHandler({this, &ArmsRaceController::OnLevelDown});
}

State::GameStateFactory ArmsRaceController::CreateStateFactory() {
    return State::GameStateFactory::CreateWithoutRounds();
}

void ArmsRaceController::SetupStateMachine(State::GameStateMachine& machine) {
    machine.AddState(std::make_shared<State::WaitingForPlayersState>());
    machine.AddState(std::make_shared<State::WarmupState>(_warmupDuration));
    machine.AddState(std::make_shared<State::StartingState>(_startingDuration));
    machine.AddState(std::make_shared<ArmsRaceRunningState>());
    machine.AddState(std::make_shared<State::WinnersState>(_winnersDuration));
    machine.AddState(std::make_shared<State::StatisticsState>(_statisticsDuration));
    AddEndStates(machine, _levelUpTime);
}

// --- Spawning ---

void ArmsRaceController::InstantiatePlayer(Team team, const SpawnPoint& spawnPoint) {
    PlayerManager::Instance()->InstantiateLocalPlayer(team, spawnPoint.Position(), spawnPoint.Rotation(), 100,
                                                      100, true, true, _untouchableTime);
}

void ArmsRaceController::OnLocalPlayerInstantiated(const PlayerRef& player) {
    GameController::OnLocalPlayerInstantiated(player);
    if (!LocalPlayer()) return;  // the match was decided or left in the meantime
    GiveLevelWeapon();
    RefreshHighlight();
    CancelSpawnProtectionAfter(_untouchableTime);
}

void ArmsRaceController::OnRemotePlayerInstantiated(const PlayerRef& player) {
    GameController::OnRemotePlayerInstantiated(player);
    RefreshHighlight();
}
void ArmsRaceController::OnRemotePlayerDestroyed(const PlayerRef& player) {
    GameController::OnRemotePlayerDestroyed(player);
    RefreshHighlight();
}

// --- Levels ---

ArmsRaceController::KillValue ArmsRaceController::CountKill(const RoomPlayer& player,
                                                            const ArmsRaceWeapon& rung, WeaponId weapon,
                                                            bool isLeaderKilled) {
    const bool isKnife = weapon == WeaponId::Knife;
    if (!isKnife && weapon != rung.Id()) return KillValue::Worthless;
    // Compare for equality: further kills before the new level has come back must not bring a second one.
    const bool isEnough = ArmsRaceProps::AddWeaponKill(player) == rung.Score();
    return isKnife || isEnough || isLeaderKilled ? KillValue::BringsLevel : KillValue::Counts;
}

void ArmsRaceController::OnPlayerKilled(const HitRecord& hit) {
    GameController::OnPlayerKilled(hit);
    const RoomPlayer& local = GetLocalRoomPlayer();
    const int level = ArmsRaceProps::GetLevel(local);
    if (CurrentStateId() != StateIds::Running || level >= LadderLength()) return;
    const bool isLeaderKilled = hit.Victim == FindChasedLeader();
    const KillValue kill =
        CountKill(local, _weapons[size_t(level)], hit.WeaponParameters->Id(), isLeaderKilled);
    if (kill == KillValue::Worthless) return;
    if (kill == KillValue::BringsLevel) ArmsRaceRpcHelper::Instance()->SendLevelUp();
    if (isLeaderKilled) _alertView->ShowAlert(Terms::Text2().value_or(""), _leaderSprite, Color(1, 0, 0));
    PlaySoundEvent(_armsRaceSoundEvents.KillSound());
}

void ArmsRaceController::OnLevelUp(const RoomPlayer& player) {
    if (player->IsLocal()) {
        const int level = ArmsRaceProps::GetLevel(player);
        if (level >= LadderLength()) return;  // the player has won
        if (level == LadderLength() - 1) {
            _alertView->ShowAlert(Terms::Text1().value_or(""), _leaderSprite, Color(1, 0, 0));
        }
        _levelUpIndicator->Show(level, LadderLength());
        PlayClip(_audioClips.LevelUpClip());
        GiveLevelWeapon();
    }
    RefreshHighlight();
}

void ArmsRaceController::OnLevelDown(const RoomPlayer& player) {
    if (player->IsLocal()) GiveLevelWeapon();
    // A kill with a knife moves two players, and the one who falls back may be reported last.
    RefreshHighlight();
}

void ArmsRaceController::GiveLevelWeapon() {
    const int level = ArmsRaceProps::GetLevel(GetLocalRoomPlayer());
    if (!LocalPlayer() || level >= LadderLength()) return;
    const WeaponId id = _weapons[size_t(level)].Id();
    GiveWeapon(id);
    for (const uint8_t slot : {WeaponIdExtension::PistolSlot, WeaponIdExtension::PrimarySlot}) {
        if (slot != WeaponIdExtension::GetSlot(id)) {
            LocalPlayer()->WeaponryController()->RemoveSlotIfHeld(slot);
        }
    }
}

// --- Leaders ---

RoomPlayer ArmsRaceController::FindLeader(Team team) {
    const RoomPlayers ranked =
        ArmsRaceProps::SortByRank(PlayerProps::FilterByTeam(RoomService::Players(), team, false));
    return ranked.empty() || ArmsRaceProps::GetLevel(ranked[0]) < 1 ? nullptr : ranked[0];
}
RoomPlayer ArmsRaceController::FindChasedLeader() {
    if (FindLeader(LocalTeam()) == GetLocalRoomPlayer()) return nullptr;
    return FindLeader(LocalTeam() == Team::Ct ? Team::Tr : Team::Ct);
}

void ArmsRaceController::RefreshHighlight() {
    const RoomPlayer leader = FindChasedLeader();
    _highlightEffect->SetTarget(leader ? PlayerManager::Instance()->FindPlayer(leader->ActorNumber())
                                       : nullptr);
}

void ArmsRaceController::OnPlayerTeamChanged(const RoomPlayer& player) {
    GameController::OnPlayerTeamChanged(player);
    RefreshHighlight();
}
void ArmsRaceController::OnPlayerLeft(const RoomPlayer& player) {
    GameController::OnPlayerLeft(player);
    RefreshHighlight();
}

// --- Deaths ---

Routine ArmsRaceController::CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) {
    if (hit.WeaponParameters->Id() == WeaponId::Knife) ArmsRaceRpcHelper::Instance()->SendLevelDown();
    co_yield ShowKillerRoutine(hit, takenDamage, givenDamage);
    co_yield RespawnRoutine();
}

Routine ArmsRaceController::CreateSuicideRoutine() {
    ArmsRaceRpcHelper::Instance()->SendLevelDown();
    co_yield RespawnRoutine();
}

Routine ArmsRaceController::RespawnRoutine() {
    co_yield Wait::Seconds(_respawnTime);
    SpawnPlayer();
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
