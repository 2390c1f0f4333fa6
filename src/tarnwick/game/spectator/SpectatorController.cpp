#include "tarnwick/game/spectator/SpectatorController.h"

#include <algorithm>

#include "engine/drawing/Camera.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/effects/camera/KillCamera.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/player/ragdoll/RagdollController.h"
#include "tarnwick/player/ragdoll/RagdollManager.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(SpectatorController)

using Controls::PlayerControls;
using Player::PlayerManager;
using Player::PlayerPropertyKeys;

// --- Set-up ---

void SpectatorController::SetCameras(const Ref<Camera>& fpsCamera, const Ref<Camera>& mainCamera) {
    _fpsCamera = fpsCamera;
    _mainCamera = mainCamera;
    _killCamera = ComponentExtensions::GetRequiredComponent<Effects::KillCamera>(mainCamera->GetObject());
    PlayerManager::Instance()->AddPlayerListener(Ref<Player::PlayerEventsListener>(this));
    RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(this));
    Player::Hit::HitManager::Instance()->AddHitListener(Ref<Player::Hit::HitEventsListener>(this));
}

void SpectatorController::WhenDestroyed() {
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
}

void SpectatorController::EnsureCameras() const {
    if (!_fpsCamera || !_mainCamera) throw InvalidOperationError("a spectator needs both cameras");
}

// --- Spectating ---

void SpectatorController::RebuildCandidates() {
    const RoomPlayer& local = RoomService::Client().LocalPlayer();
    _candidates = PlayerProps::FilterByTeam(RoomService::Players(), PlayerProps::GetTeam(local), true);
    std::ranges::sort(_candidates, {}, [](const RoomPlayer& player) { return player->ActorNumber(); });
}

void SpectatorController::StartSpectating() {
    EnsureCameras();
    CancelSpectatorMode();
    _isSpectating = true;
    if (_modeChanged) _modeChanged(true);
    Next();
}

void SpectatorController::Switch(int step) {
    EnsureCameras();
    EndDeathSequence();
    _index += step;
    const auto isGone = [](const RoomPlayer& player) {
        return PlayerPropertyKeys::IsDead(player) ||
               !PlayerManager::Instance()->ContainsPlayer(player->ActorNumber());
    };
    if (std::ranges::all_of(_candidates, isGone)) RebuildCandidates();
    std::erase_if(_candidates, isGone);
    const int count = int(_candidates.size());
    if (count == 0) {
        CancelSpectatorMode();
        _isWaiting = true;
        if (_cancelled) _cancelled();
        return;
    }
    if (_index < 0 || _index >= count) _index = step > 0 ? 0 : count - 1;
    SetTarget(_candidates[size_t(_index)]);
}

void SpectatorController::SetTarget(const RoomPlayer& player) {
    if (player == _target) return;
    const PlayerRef character = PlayerManager::Instance()->FindPlayer(player->ActorNumber());
    if (_character) _character->SwitchToTpsView();
    UnbindPlayer();
    PlayerControls::Instance()->SetPlayer(character);
    character->AttachFpsCamera(_fpsCamera);
    character->AttachMainCamera(_mainCamera);
    character->SwitchToFpsView();
    _character = character;
    _target = player;
    if (_targetChanged) _targetChanged(player);
}

void SpectatorController::UnbindPlayer() {
    if (_character) {
        const Ref<PlayerControls> controls = PlayerControls::Instance();
        if (controls->GetPlayer() == _character) controls->SetPlayer(nullptr);
    }
    _character = nullptr;
    _target = nullptr;
}

void SpectatorController::CancelSpectatorMode() {
    _isWaiting = false;
    if (!_isSpectating) return;
    _isSpectating = false;
    EndDeathSequence();
    if (_character) {
        _character->SwitchToTpsView();
        _character->ReleaseCameras();  // otherwise they would stay in the character's head
    }
    UnbindPlayer();
    _index = -1;
    _candidates.clear();
    if (_modeChanged) _modeChanged(false);
}

// --- Events of other players ---

void SpectatorController::OnRemotePlayerInstantiated(const PlayerRef&) {
    if (_isWaiting) StartSpectating();
}

void SpectatorController::OnPlayerLeft(const RoomPlayer& player) {
    if (!_isSpectating) return;
    RebuildCandidates();
    if (player == _target) Next();
}

void SpectatorController::OnRemotePlayerDestroyed(const PlayerRef& player) {
    if (!_isSpectating || player != _character) return;
    UnbindPlayer();
    Next();
}

void SpectatorController::OnHitEvent(const Player::Hit::HitRecord& hit) {
    if (!_isSpectating || hit.Victim != _target || !PlayerPropertyKeys::IsDead(hit.Victim)) return;
    _deathRoutine = StartRoutine(KillCameraRoutine(hit.Victim, hit.Shooter));
}

Routine SpectatorController::KillCameraRoutine(RoomPlayer victim, RoomPlayer killer) {
    const auto body = Player::RagdollManager::Instance()->FindRagdoll(victim->ActorNumber());
    const PlayerRef character = PlayerManager::Instance()->FindPlayer(killer->ActorNumber());
    UnbindPlayer();
    if (body && character) {
        co_yield _killCamera->DieEffect()->Play(body->BipedMap(), character->GetTransform());
    }
    Next();
}

void SpectatorController::EndDeathSequence() {
    _deathRoutine.Stop();
    _killCamera->DieEffect()->Stop();
}

}  // namespace Vornhelm::Tarnwick::Game
