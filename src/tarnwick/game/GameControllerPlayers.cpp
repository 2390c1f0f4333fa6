#include <algorithm>
#include <functional>
#include <limits>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/drawing/Sprite.h"
#include "engine/scene/Clock.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/effects/camera/KillCamera.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/KillLogView.h"
#include "tarnwick/game/ui/ScreenshotView.h"
#include "tarnwick/game/ui/TeamSelectView.h"
#include "tarnwick/game/ui/TutorialView.h"
#include "tarnwick/game/ui/buy/WeaponBuyButton.h"
#include "tarnwick/game/ui/chat/AlertView.h"
#include "tarnwick/game/ui/final/WhoKillView.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/level/SpawnPointChooser.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/player/ragdoll/RagdollController.h"
#include "tarnwick/player/ragdoll/RagdollManager.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/weapons/WeaponResources.h"

namespace Vornhelm::Tarnwick::Game {

// --- The local player and teams ---

const RoomPlayer& GameController::GetLocalRoomPlayer() {
    return RoomService::Client().LocalPlayer();
}
Team GameController::LocalTeam() {
    return PlayerProps::GetTeam(GetLocalRoomPlayer());
}
float GameController::TimeSinceTeamChosen() const {
    return _teamChosenTime > 0 ? Clock::Time() - _teamChosenTime : 0;
}

void GameController::ChooseTeam(Team team) {
    const Team former = LocalTeam();
    // Others may have joined the team while the player was choosing.
    if (team != former && !CanJoinTeam(team)) return;
    _teamSelectView->Hide();
    if (team == former) return;
    PlayerProps::SetTeam(GetLocalRoomPlayer(), team);
    if (former == Team::None) {
        OnTeamChosen();
    } else {
        OnTeamChanged();
    }
}

void GameController::AssignTeamAutomatically() {
    const RoomPlayers& players = RoomService::Players();
    ChooseTeam(PlayerProps::CountCt(players) > PlayerProps::CountTr(players) ? Team::Tr : Team::Ct);
}

bool GameController::BothTeamsHavePlayers() {
    const RoomPlayers& players = RoomService::Players();
    return PlayerProps::CountCt(players) > 0 && PlayerProps::CountTr(players) > 0;
}

void GameController::FillEmptyTeam(size_t turn) {
    RoomPlayers waiting = PlayerProps::FilterWithTeam(RoomService::Players());
    if (waiting.size() < 2 || BothTeamsHavePlayers()) return;
    std::ranges::sort(waiting, std::ranges::greater(), &Realtime::Player::ActorNumber);
    if (waiting[turn % waiting.size()]->IsLocal()) SwitchTeam();
}
void GameController::SwitchTeam() {
    DestroyPlayer();  // not a suicide
    ChooseTeam(TeamExtensions::Opposite(LocalTeam()));
}

bool GameController::CanJoinTeam(Team team) const {
    if (team == Team::None) {
        Log::Of<GameController>().Error("None is not a team that a player can join");
        return false;
    }
    const auto countOthers = [](Team side) {
        return PlayerProps::FilterByTeam(RoomService::Players(), side, true).size();
    };
    return countOthers(team) <= countOthers(TeamExtensions::Opposite(team));
}

void GameController::OnTeamChosen() {
    _teamChosenTime = Clock::Time();
    PlaceMainCameraAtSpawn();
    Voice::VoiceManager::Instance()->UpdateVoiceGroups();
    SpawnOrSpectate();
}
void GameController::OnTeamChanged() {
    Voice::VoiceManager::Instance()->UpdateVoiceGroups();
    if (_localPlayer)
        KillLocalPlayer();
    else
        SpawnOrSpectate();
}

// --- Spawning ---

void GameController::SetupSpawnPoints() {
    _spawnPointChooser = CreateSpawnPointChooser();
}
std::shared_ptr<SpawnPointChooser> GameController::CreateSpawnPointChooser() const {
    return std::make_shared<SpawnPointChooser>();
}
SpawnPoint GameController::ChooseSpawnPoint() const {
    return _spawnPointChooser->Choose(LocalTeam());
}

void GameController::SpawnPlayer() {
    const Team team = LocalTeam();
    if (team == Team::None) return;
    DestroyPlayer();
    if (!CanSpawn()) return;
    InstantiatePlayer(team, ChooseSpawnPoint());
    _isSpawning = true;
    _deathRoutine.Stop();  // it would request another respawn before this one is done
}

void GameController::InstantiatePlayer(Team team, const SpawnPoint& spawnPoint) {
    Player::PlayerManager::Instance()->InstantiateLocalPlayer(team, spawnPoint.Position(),
                                                              spawnPoint.Rotation(), 100, 100, true, false,
                                                              std::numeric_limits<float>::max());
}

void GameController::DestroyPlayer() {
    // Not `_localPlayer`: a character whose set-up has failed is missing there, but would still block the
    // next spawn.
    if (const PlayerRef player = Player::PlayerManager::Instance()->LocalPlayer()) player->DestroyPlayer();
}
void GameController::KillLocalPlayer() {
    if (_localPlayer) _localPlayer->Die();
}

void GameController::OnLocalPlayerInstantiated(const PlayerRef& player) {
    _isSpawning = false;
    // The match was decided, or the player left it, while the spawn was in progress.
    if (IsDecided() || !IsActiveAndEnabled()) return player->DestroyPlayer();
    EndDeathSequence();
    _teamSelectView->Hide();
    _localPlayer = player;
    player->AttachMainCamera(_mainCamera);
    player->AttachFpsCamera(_fpsCamera);
    player->SwitchToFpsView();
    _controls->SetPlayer(player);
    UI::TutorialView::ShowToNewPlayer(_gameView->GetTransform());
    GiveWeapon(Inventory::WeaponId::Knife);
    _spawnTime = Clock::Time();
    _spawnProtectionCancelled = false;
}

void GameController::OnLocalPlayerDestroyed(const PlayerRef& player) {
    _alertView->Hide();
    _weaponBuyButton->Hide();
    HideWeaponBuyView();
    if (_controls) _controls->SetPlayer(nullptr);
    _localPlayer = nullptr;
}

// --- Protection after a spawn ---

void GameController::CancelSpawnProtection() {
    _spawnProtectionRoutine.Stop();
    _spawnProtectionCancelled = true;
    if (_localPlayer) _localPlayer->CancelUntouchable();
}

void GameController::CancelSpawnProtectionAfter(float seconds) {
    _spawnProtectionRoutine.Stop();
    _spawnProtectionRoutine = StartRoutine(SpawnProtectionRoutine(seconds));
}
Routine GameController::SpawnProtectionRoutine(float seconds) {
    co_yield Wait::Seconds(seconds);
    _spawnProtectionCancelled = true;
    if (_localPlayer) _localPlayer->CancelUntouchable();
}

// --- Hits, deaths and experience ---

void GameController::OnHitEvent(const HitRecord& hit) {
    constexpr int minAssistDamage = 41;
    PlayerProps::AddDamage(hit.Victim, hit.Shooter, hit.Damage);
    if (!Player::PlayerPropertyKeys::IsDead(hit.Victim)) return;

    const RoomPlayer& local = GetLocalRoomPlayer();
    const int takenDamage = PlayerProps::GetDamage(hit.Victim, hit.Shooter);
    const int givenDamage = PlayerProps::GetDamage(hit.Shooter, hit.Victim);
    const RoomPlayer assistant = PlayerProps::FindAssistant(hit.Victim, hit.Shooter, minAssistDamage);
    // An error in one of these must not prevent the next respawn.
    const auto attempt = [](const auto& action) { RoomService::Client().Guard("a kill", action); };
    // Each client reports the bomb's damage to its own player, so the victim appears as the shooter.
    attempt([&] {
        _killLogView->AddKill(hit.Shooter == hit.Victim ? nullptr : hit.Shooter, assistant, hit.Victim,
                              *hit.WeaponParameters, hit.IsHeadshot, hit.ArmorPierced);
    });
    if (hit.Shooter == local) {
        attempt([&] { OnPlayerKilled(hit); });
        _localPlayerKill.Invoke(hit);
    } else {
        attempt([&] { OnOtherPlayerKill(hit); });
    }
    if (assistant && assistant == local) {
        attempt([&] { OnPlayerAssist(hit); });
        _localPlayerAssist.Invoke(hit);
    }
    if (hit.Victim == local) {
        OnPlayerWasKilled(hit, takenDamage, givenDamage);
        _localPlayerKilled.Invoke(hit);
    }
}

void GameController::OnPlayerKilled(const HitRecord& hit) {
    PlayerProps::AddKill(GetLocalRoomPlayer());
}
void GameController::OnPlayerAssist(const HitRecord& hit) {
    PlayerProps::AddAssist(GetLocalRoomPlayer());
}
void GameController::OnPlayerWasKilled(const HitRecord& hit, int takenDamage, int givenDamage) {
    PlayerProps::AddDeath(GetLocalRoomPlayer());
    StartDeathSequence(CreateDeathRoutine(hit, takenDamage, givenDamage));
}

void GameController::OnSuicideEvent(const RoomPlayer& player) {
    if (player == GetLocalRoomPlayer()) OnLocalPlayerSuicide();
}
void GameController::OnLocalPlayerSuicide() {
    PlayerProps::AddDeath(GetLocalRoomPlayer());
    StartDeathSequence(CreateSuicideRoutine());
}

void GameController::StartDeathSequence(Routine routine) {
    _deathRoutine.Stop();
    // The player may be killed while leaving.
    if (!IsDecided() && IsActiveAndEnabled()) _deathRoutine = StartRoutine(std::move(routine));
}
void GameController::EndDeathSequence() {
    _deathRoutine.Stop();
    _killCamera->DieEffect()->Stop();
    _screenshotView->Hide();
    _whoKillView->Hide();
}

Routine GameController::DeathCameraRoutine(RoomPlayer killer) {
    _screenshotView->Hide();
    const int32_t ownId = GetLocalRoomPlayer()->ActorNumber(), killerId = killer->ActorNumber();
    const auto body = Player::RagdollManager::Instance()->FindRagdoll(ownId);
    // The killer may be dead or gone by now, or by the time the body has fallen.
    const auto players = Player::PlayerManager::Instance();
    if (!body || !players->FindPlayer(killerId)) co_return;
    co_yield _killCamera->DieEffect()->Play(body->BipedMap(), players->FindPlayer(killerId)->GetTransform());
    if (const PlayerRef character = players->FindPlayer(killerId))
        co_yield _killCamera->FocusEffect()->Play(character->GetTransform(), _screenshotView->GetImage());
}

Routine GameController::DeathCameraRoutine(Ref<Transform> target) {
    _screenshotView->Hide();
    const int32_t ownId = GetLocalRoomPlayer()->ActorNumber();
    const auto body = Player::RagdollManager::Instance()->FindRagdoll(ownId);
    if (body) co_yield _killCamera->DieEffect()->Play(body->BipedMap(), target);
}

Routine GameController::ShowKillerRoutine(HitRecord hit, int takenDamage, int givenDamage) {
    using Inventory::WeaponResources;
    // The respawn waits for the end of this routine, so errors must not escape it.
    try {
        const AssetRef<Sprite> picture = WeaponResources::GetIcon(*hit.WeaponParameters, hit.Skin.Get());
        // Pictures of skins were unloaded for the match. This one is read while the camera moves.
        if (picture && !picture->GetTexture()->IsCopied()) picture->GetTexture()->FetchPixels();
        co_yield DeathCameraRoutine(hit.Shooter);
        _whoKillView->Show(WeaponResources::GetDisplayName(*hit.WeaponParameters, hit.Skin.Get()), picture,
                           hit.Shooter, takenDamage, givenDamage);
    } catch (...) {
        Log::Of<GameController>().Error(std::current_exception());
    }
}

int GameController::GetLevelUpXp() const {
    // Suicides can make the score negative.
    return std::max(0, int(_levelUpXpMultiplier * float(PlayerProps::GetScore(GetLocalRoomPlayer()))));
}

// --- Sounds ---

void GameController::CreateSoundEvent(const std::string& path) {
    _soundEvents.Set(path, AudioSystem::Current().CreateInstance(path));
}
void GameController::PlaySoundEvent(const std::string& path) {
    if (!_soundEvents.Contains(path)) CreateSoundEvent(path);
    _soundEvents.At(path)->Start();
}
void GameController::PlayClip(const AssetRef<AudioClip>& clip) {
    _audioSource->SetClip(clip);
    _audioSource->Play();
}

}  // namespace Vornhelm::Tarnwick::Game
