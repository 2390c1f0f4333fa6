#include "tarnwick/game/defuse/DefuseController.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/scene/Clock.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/controls/hud/BombOwnerIndicator.h"
#include "tarnwick/controls/hud/MoneyView.h"
#include "tarnwick/effects/camera/BombExplosionEffect.h"
#include "tarnwick/effects/camera/PlayerSpawnEffect.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/defuse/BombPlantedState.h"
#include "tarnwick/game/defuse/BombRoomProps.h"
#include "tarnwick/game/defuse/DefuseStatisticsState.h"
#include "tarnwick/game/defuse/RoundEndingState.h"
#include "tarnwick/game/defuse/RoundRunningState.h"
#include "tarnwick/game/defuse/RoundStartingState.h"
#include "tarnwick/game/spectator/SpectatorController.h"
#include "tarnwick/game/state/GameStateMachine.h"
#include "tarnwick/game/state/StartingState.h"
#include "tarnwick/game/state/WaitingForPlayersState.h"
#include "tarnwick/game/state/WarmupState.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/ScreenshotView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/game/ui/buy/WeaponBuyView.h"
#include "tarnwick/game/ui/chat/AlertView.h"
#include "tarnwick/game/ui/final/WhoKillView.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/game/ui/radar/RadarManager.h"
#include "tarnwick/game/ui/radar/RadarView.h"
#include "tarnwick/level/BombSite.h"
#include "tarnwick/level/WeaponBuyZone.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/room/NetworkObjectPool.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/bomb/BombExtendedParameters.h"
#include "tarnwick/weapons/bomb/BombManager.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

using Inventory::GunCategory;
using Inventory::WeaponDropManager;
using Inventory::WeaponId;
using Inventory::WeaponIdExtension;
using Inventory::WeaponManager;
using Inventory::Bomb::BombManager;
using Inventory::Bomb::BombSite;
using Inventory::Bomb::BombSiteType;
using State::StateIds;

FIELDS(DefuseController, _warmupTime, _startingTime, _roundStartingTime, _roundRunningTime, _roundEndingTime,
       _statisticsTime, _weaponBuyTime, _whoKillViewTime, _levelUpTime, _roundsCount, _startMoney, _maxMoney,
       _winTeamReward, _lossReward, _consecutiveLossReward, _maxLossReward, _bombPlantReward,
       _bombDefusedReward, _killPoints, _assistancePoints, _suicidePoints, _bombPlantPoints,
       _bombExplodesPoints, _defusingBombPoints, _radarBombDrawer, _defuseKitSprite, _bombSiteASprite,
       _bombSiteBSprite, _bombAlertInteval, _gunTypeRewards, _weaponIdRewards, _defaultPistolId,
       _defuseAudioClips, _defuseSoundEvents)

// --- Set-up ---

std::vector<WeaponId> DefuseController::GetWeaponIds() const {
    std::vector<WeaponId> ids = GameController::GetWeaponIds();
    ids.insert(ids.end(), {WeaponId::Bomb, WeaponId::DefuseKit});
    return ids;
}

void DefuseController::SetupCameras() {
    GameController::SetupCameras();
    _bombExplosionEffect = _mainCamera->GetObject()->AddComponent<Effects::BombExplosionEffect>();
}

void DefuseController::SetupManagers() {
    GameController::SetupManagers();
    WeaponManager::Instance()->Reserve(_defaultPistolId, MaxPlayers());  // everybody starts with it
    // The bomb's explosion is prepared with all other effects, so load it before the room's BombManager does.
    Inventory::WeaponResources::Load<Inventory::Bomb::BombExtendedParameters>(WeaponId::Bomb);
}

void DefuseController::RegisterNetworkObjects(NetworkObjectPool& pool) {
    GameController::RegisterNetworkObjects(pool);
    pool.RegisterPrefab<BombManager>();
}

void DefuseController::SetupSounds() {
    GameController::SetupSounds();
    const DefuseSoundEvents& sounds = _defuseSoundEvents;
    for (const std::string& path : {sounds._bombHasBeenDefused, sounds._bombHasBeenPlanted, sounds._ctWin,
                                    sounds._defusingTheBomb, sounds._plantingTheBomb, sounds._trWin}) {
        CreateSoundEvent(path);
    }
}

void DefuseController::FindLevelObjects() {
    GameController::FindLevelObjects();
    _buyZones = SceneObject::FindAllAnywhere<WeaponBuyZone>();
    for (const Team team : {Team::Ct, Team::Tr}) {
        if (std::ranges::count(_buyZones, team, &WeaponBuyZone::Team) == 0) {
            throw InvalidOperationError(Format("the level has no buy zone for team {0}", team));
        }
    }
}

void DefuseController::SetupViews() {
    GameController::SetupViews();
    _teamGameStatsView->Show();
    _statisticsView->SetScoresActive(true);
    _statisticsView->SetShowMoney(true);
    _statisticsView->SetStateIconProvider(
        [this](const RoomPlayer& player) { return GetScoreboardIcon(player); });
    _weaponBuyView->SetMoneyMode(true);
    _radarView->SetPlayerSprites([this](const RoomPlayer& player) { return GetRadarIcon(player); });
}

std::vector<Ref<Tarnwick::Controls::IHudComponent>> DefuseController::GetHudComponents() const {
    auto components = GameController::GetHudComponents();
    components.push_back(GetGameView()->GetView<Tarnwick::Controls::MoneyView>());
    components.push_back(GetGameView()->GetView<Tarnwick::Controls::BombOwnerIndicator>());
    return components;
}

Routine DefuseController::SceneObjectsRoutine() {
    co_yield GameController::SceneObjectsRoutine();
    co_yield BombManager::InstantiationRoutine({});
    BombManager::Instance()->SetListener(Ref<BombEventsListener>(this));
    ShowBombSites();
    WeaponDropManager::Instance()->Reserve(_defaultPistolId, MaxPlayers());
    WeaponDropManager::Instance()->TakeFilter = [](WeaponId id) {
        return id != WeaponId::Bomb || LocalTeam() != Team::Ct;
    };
    Radar::RadarManager::Instance()->RegisterWeaponDrawer(_radarBombDrawer);
}

void DefuseController::ShowBombSites() {
    for (const Ref<BombSite>& site : BombManager::Instance()->BombSites()) {
        _radarView->Markers().push_back({site->GetTransform()->Position(), site->Type() == BombSiteType::B
                                                                               ? _bombSiteBSprite
                                                                               : _bombSiteASprite});
    }
}

// --- The course of the match ---

State::GameStateFactory DefuseController::CreateStateFactory() {
    return State::GameStateFactory::Create(StateIds::WaitingForPlayers, [] { return StateIds::Warmup; })
        .Add(StateIds::Warmup, StateIds::Starting)
        .Add(StateIds::Starting, StateIds::RoundStarting)
        .Add(StateIds::RoundStarting, StateIds::RoundRunning)
        .Add(StateIds::RoundRunning,
             [this] { return IsBombPlantedInTime() ? StateIds::BombPlanted : StateIds::RoundEnding; })
        .Add(StateIds::BombPlanted, StateIds::RoundEnding)
        .Add(StateIds::RoundEnding,
             [this] {
                 const auto hasWon = [this](Team team) {
                     return RoomProps::GetTeamScore(RoomService::CurrentRoom(), team) > _roundsCount / 2;
                 };
                 return hasWon(Team::Ct) || hasWon(Team::Tr) ? StateIds::Statistics : StateIds::RoundStarting;
             })
        .AddResults();
}

void DefuseController::SetupStateMachine(State::GameStateMachine& machine) {
    machine.AddState(std::make_shared<State::WaitingForPlayersState>());
    machine.AddState(std::make_shared<State::WarmupState>(_warmupTime));
    machine.AddState(std::make_shared<State::StartingState>(_startingTime));
    machine.AddState(std::make_shared<RoundStartingState>(_roundStartingTime));
    machine.AddState(std::make_shared<RoundRunningState>(_roundRunningTime));
    machine.AddState(std::make_shared<BombPlantedState>(_defuseAudioClips._bombHasBeenDefused->Length()));
    machine.AddState(std::make_shared<RoundEndingState>(_roundEndingTime));
    machine.AddState(std::make_shared<DefuseStatisticsState>(_statisticsTime));
    AddEndStates(machine, _levelUpTime);
}

void DefuseController::OnStateMachineStarted() {
    GameController::OnStateMachineStarted();
    ShowTeamScores();
    SpectateOrShowBombSite();
}

void DefuseController::OnStateEntered(State::IGameState& state) {
    GameController::OnStateEntered(state);
    if (state.Id() != StateIds::WaitingForPlayers && state.Id() != StateIds::Warmup) return;
    PlayerProps::SetMoney(GetLocalRoomPlayer(), _maxMoney);
    if (_weaponBuyView->IsShown()) _weaponBuyView->Reset();
}

void DefuseController::OnRoundStarting() {
    const bool isFirstRound = RoomProps::GetRoundNumber(RoomService::CurrentRoom()) == 1;
    PayStartMoney(isFirstRound);
    if (!isFirstRound) SaveWeapons();
    _spectator->CancelSpectatorMode();  // it would show others who respawn slightly earlier
    SpawnPlayer();
}

// --- Spawning ---

void DefuseController::OnTeamChosen() {
    GameController::OnTeamChosen();
    // Not shown after a death: then, players know why they are watching.
    if (IsRoundInProgress()) _alertView->ShowAttention(LocalizationTerms::Defuse::NextRound().value_or(""));
}

bool DefuseController::CanSpawn() const {
    return CurrentStateId() <= StateIds::RoundStarting;
}

bool DefuseController::IsRoundInProgress() const {
    return CurrentStateId() == StateIds::RoundRunning || CurrentStateId() == StateIds::BombPlanted;
}

void DefuseController::SpawnOrSpectate() {
    if (CanSpawn()) return SpawnPlayer();
    EndDeathSequence();
    SpectateOrShowBombSite();
}

void DefuseController::SpectateOrShowBombSite() {
    if (IsRoundInProgress()) {
        _spectator->StartSpectating();
    } else {
        OnSpectatingCancelled();
    }
}

void DefuseController::OnSpectatingCancelled() {
    const auto bomb = BombManager::Instance();
    if (!bomb->IsBombPlanted()) return;
    const Vector3 place = bomb->GetPlantedBombPosition();
    _mainCamera->GetTransform()->SetPosition(bomb->GetPlantedSite()->ChooseViewpoint(place));
    _mainCamera->GetTransform()->LookAt(place);
}

void DefuseController::OnLocalPlayerInstantiated(const PlayerRef& player) {
    _spectator->CancelSpectatorMode();
    _bombExplosionEffect->Stop();
    GameController::OnLocalPlayerInstantiated(player);
    if (!LocalPlayer()) return;  // the match was decided or left in the meantime
    RestoreWeapons();
    GiveBombToCarrier();
    if (LocalTeam() == Team::Ct) GiveWeapon(WeaponId::DefuseKit);
    StartBuyPeriod();
    if (CurrentStateId() == StateIds::RoundStarting) _spawnEffect->Play();
}

void DefuseController::SwitchTeam() {
    SaveWeapons();
    GameController::SwitchTeam();
}

void DefuseController::SaveWeapons() {
    if (!LocalPlayer()) return;
    _savedWeapons.clear();
    for (const auto& weapon : LocalPlayer()->WeaponryController()->GetWeapons()) {
        if (weapon->Id() != WeaponId::Bomb) _savedWeapons.push_back({weapon->Id(), weapon->SkinId()});
    }
}
void DefuseController::RestoreWeapons() {
    const auto isPistol = [](const Inventory::WeaponSkinPair& weapon) {
        return WeaponIdExtension::GetGunCategory(weapon.WeaponId) == GunCategory::Pistol;
    };
    if (std::ranges::none_of(_savedWeapons, isPistol)) {
        _savedWeapons.push_back(
            {_defaultPistolId, WeaponManager::Instance()->GetEquippedSkinId(_defaultPistolId)});
    }
    for (const auto& weapon : std::exchange(_savedWeapons, {})) GiveWeapon(weapon.WeaponId, weapon.SkinId);
    const auto weaponry = LocalPlayer()->WeaponryController();
    const bool hasPrimary = !weaponry->IsSlotEmpty(WeaponIdExtension::PrimarySlot);
    weaponry->SelectSlot(hasPrimary ? WeaponIdExtension::PrimarySlot : WeaponIdExtension::PistolSlot);
}

void DefuseController::GiveBombToCarrier() {
    const auto bomb = BombManager::Instance();
    const int32_t carrier = BombRoomProps::GetBombCarrier(RoomService::CurrentRoom());
    if (LocalTeam() == Team::Tr && !bomb->HasBomb() && CurrentStateId() == StateIds::RoundStarting &&
        carrier == GetLocalRoomPlayer()->ActorNumber()) {
        bomb->CreateBombForLocalCarrier();
    }
}

// --- Buying ---

void DefuseController::StartBuyPeriod() {
    const bool isRound = CurrentStateId() >= StateIds::RoundStarting;
    StartWeaponBuy(isRound ? RoomProps::GetRoundStartTime(RoomService::CurrentRoom())
                           : RoomService::Client().ServerTime(),
                   _weaponBuyTime);
}

bool DefuseController::IsInOwnBuyZone() const {
    const Team team = LocalTeam();
    if (team == Team::None) throw InvalidOperationError("a player without a team cannot buy");
    const Vector3 place = LocalPlayer()->GetTransform()->Position();
    return std::ranges::any_of(_buyZones, [&](const Ref<WeaponBuyZone>& zone) {
        return zone->Team() == team && zone->Contains(place);
    });
}

// --- Deaths ---

Routine DefuseController::CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) {
    if (hit.WeaponParameters->Id() == WeaponId::Bomb) {
        co_yield DeathCameraRoutine(BombManager::Instance()->GetPlantedBombTransform());
        co_return;
    }
    co_yield ShowKillerRoutine(hit, takenDamage, givenDamage);
    co_yield Wait::Seconds(_whoKillViewTime);
    SpawnOrSpectate();
}

Routine DefuseController::CreateSuicideRoutine() {
    SpawnOrSpectate();
    co_return;
}

// --- The bomb ---

bool DefuseController::IsBombPlantedInTime() const {
    const auto bomb = BombManager::Instance();
    return bomb->IsBombPlanted() &&
           bomb->PlantTime() - RoomProps::GetRoundStartTime(RoomService::CurrentRoom()) <
               _roundStartingTime + _roundRunningTime;
}

AssetRef<Sprite> DefuseController::GetScoreboardIcon(const RoomPlayer& player) const {
    return PlayerProps::IsTr(player) ? GetRadarIcon(player) : _defuseKitSprite;
}
AssetRef<Sprite> DefuseController::GetRadarIcon(const RoomPlayer& player) const {
    return BombManager::Instance()->IsCarrier(player) ? _radarBombDrawer->BombSprite() : nullptr;
}

bool DefuseController::MayAlertAboutBomb() {
    if (Clock::Time() - _lastBombAlertTime <= _bombAlertInteval) return false;
    _lastBombAlertTime = Clock::Time();
    return true;
}
void DefuseController::OnPlantOutsideSite() {
    if (MayAlertAboutBomb()) _alertView->ShowAttention(LocalizationTerms::Match::Text1().value_or(""));
}
void DefuseController::OnPlanting() {
    if (MayAlertAboutBomb()) PlaySoundEvent(_defuseSoundEvents._plantingTheBomb);
}
void DefuseController::OnDefusing() {
    if (MayAlertAboutBomb()) PlaySoundEvent(_defuseSoundEvents._defusingTheBomb);
}

void DefuseController::OnBombPlanted(const RoomPlayer& planter, float detonationSeconds) {
    // Players who were disconnected get this late, perhaps together with the explosion.
    if (IsBombPlantedInTime() && detonationSeconds > 0) {
        _alertView->ShowAttention(
            Format(LocalizationTerms::Match::Text4().value_or(""), int(std::round(detonationSeconds))));
        PlaySoundEvent(_defuseSoundEvents._bombHasBeenPlanted);
    }
    if (planter && planter->IsLocal()) AddReward(_bombPlantReward, _bombPlantPoints);
}

void DefuseController::OnBombBeep() {
    _teamGameStatsView->SetBombTimerVisible(true);
}

void DefuseController::OnBombExploded(const RoomPlayer& planter) {
    Journal::Info("the bomb has exploded");
    if (Controls()->GetPlayer()) _bombExplosionEffect->Play();
    if (planter && planter->IsLocal()) PlayerProps::AddScore(planter, _bombExplodesPoints);
}

void DefuseController::OnBombDefused(const RoomPlayer& defuser, float secondsLeft) {
    PlaySoundEvent(_defuseSoundEvents._bombHasBeenDefused);
    if (defuser && defuser->IsLocal()) AddReward(_bombDefusedReward, _defusingBombPoints);
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
