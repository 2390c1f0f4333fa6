#include "tarnwick/player/PlayerController.h"

#include "engine/physics/CapsuleCollider.h"
#include "engine/runtime/Journal.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/level/LevelModel.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/PlayerTrash.h"
#include "tarnwick/player/aim/AimController.h"
#include "tarnwick/player/animation/ArmsAnimationController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/player/sync/CharacterPlayer.h"
#include "tarnwick/player/sync/PlayerSnapshot.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerController, _mainCameraHolder, _fpsCameraHolder, _characterBiped, _armsBiped)

namespace {

constexpr int32_t MaxHealth = 100;
constexpr float LongestProtection = 10;  // seconds

}  // namespace

const RemoteCalls& PlayerController::GetRemoteCalls() const {
    static const RemoteCalls& calls =
        *new RemoteCalls{{"InstantiateViaServer", &PlayerController::InstantiateViaServer, CallableBy::Owner,
                          CallEffect::Lasts},
                         {"DieViaServer", &PlayerController::DieViaServer, CallableBy::Owner},
                         {"CancelUntouchableViaServer", &PlayerController::CancelUntouchableViaServer,
                          CallableBy::Owner, CallEffect::Lasts}};
    return calls;
}

template <class... Parameters, class... Arguments>
void PlayerController::CallAll(void (Controller::*hook)(Parameters...), const Arguments&... arguments) {
    for (const Ref<Controller>& controller : _controllers) ((*controller).*hook)(arguments...);
}

// --- Set-up ---

void PlayerController::Setup(const Ref<Player::BipedMap>& character, const Ref<Player::BipedMap>& arms) {
    if (character.IsEmpty()) throw ArgumentNullError("a player needs a character");
    if (arms.IsEmpty()) throw ArgumentNullError("a player needs arms");
    _controllers = GetComponents<Controller>();
    ComponentExtensions::GetRequiredComponent<Tarnwick::NetworkView>(GetObject());
    CallAll(&Controller::OnReset);

    const auto find = [this]<class T>(Ref<T>& part) {
        part = ComponentExtensions::GetRequiredComponent<T>(GetObject());
    };
    find(_movementController);
    find(_weaponryController);
    find(_aimController);
    find(_bodyAnimationController);
    find(_occlusionController);
    find(_armsController);
    find(_hitController);
    _hitController->HitReceived().Add(this, &PlayerController::OnHit);

    _characterBiped = character;
    _characterLodGroup = ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(character);
    Prepare(character, &Controller::PrepareCharacterBipedMap);
    _armsBiped = arms;
    Prepare(arms, &Controller::PrepareArmsBipedMap);
}

void PlayerController::Prepare(const Ref<Player::BipedMap>& model,
                               void (Controller::*hook)(const Ref<Player::BipedMap>&)) {
    model->GetTransform()->SetParent(GetTransform());
    CallAll(hook, model);
    PlayerTrash::Instance()->Register(model);
    PlayerTrash::Instance()->Park(model);
}

void PlayerController::Initialize(Game::Team team) {
    _team = team;
    _isCharacterVisible = false;
    SwitchToTpsView();
    CallAll(&Controller::SetTeam, team);
    SetCharacterVisible(false);
}

void PlayerController::OnObjectInstantiated(const Realtime::MessageInfo& info) {
    _playerId = NetworkView()->OwnerActorNumber();
    _roomPlayer = NetworkView()->View::Owner();
    _hasLifeStarted = _isPostInitialized = false;
}

void PlayerController::PostInitialize() {
    _isPostInitialized = true;
    // Players who send snapshots without having started a life stay hidden. The call that starts it may
    // arrive a little later.
    SetCharacterVisible(_hasLifeStarted && !IsDead());
    CallAll(&Controller::PostInitialize);
    if (IsLocal()) {
        PlayerManager::Instance()->OnLocalInstantiateEvent(this);
    } else if (_hasLifeStarted) {
        PlayerManager::Instance()->OnRemoteInstantiateEvent(this);
    }
}

void PlayerController::OnReturnToPool() {
    std::exception_ptr failure;
    try {
        _viewMode = Player::ViewMode::None;
        if (IsLocal()) {
            PlayerManager::Instance()->OnLocalDestroyEvent(this);
        } else {
            PlayerManager::Instance()->OnRemoteDestroyEvent(this, _playerId);
            GetComponent<CharacterPlayer>()->ReportUnshown();  // the player may have fired while being shot
        }
    } catch (...) {
        failure = std::current_exception();
    }
    ReleaseCameras();
    CallAll(&Controller::OnReturnToPool);
    // Not earlier: the last shots need the gun in the player's hand.
    if (!_bipedMap.IsEmpty()) PlayerTrash::Instance()->Park(_bipedMap);
    _bipedMap = nullptr;
    _playerId = -1;
    _roomPlayer = nullptr;
    if (failure) std::rethrow_exception(failure);
}

// --- A life ---

bool PlayerController::CheckOwner(const char* what) const {
    if (!IsLocal())
        Log::Of<PlayerController>().Error(Format("{0} is not the local player and cannot {1}", Name(), what));
    return IsLocal();
}

void PlayerController::Instantiate(int32_t health, int32_t armor, bool hasHelmet, bool isUntouchable,
                                   float untouchableDuration) {
    if (!CheckOwner("start a life")) return;
    if (!IsDead()) return Log::Of<PlayerController>().Error(Name() + " is alive and cannot start a life");
    NetworkView()->CallBuffered(&PlayerController::InstantiateViaServer, health, armor, hasHelmet,
                                isUntouchable, untouchableDuration);
}

void PlayerController::InstantiateViaServer(int32_t health, int32_t armor, bool hasHelmet, bool isUntouchable,
                                            float untouchableDuration, const Realtime::MessageInfo& info) {
    // Each spawned object starts one life. Further calls would heal the player.
    if (std::exchange(_hasLifeStarted, true)) return Refuse(info);
    if (PlayerManager::Instance()->AreSpawnsLimited()) {
        health = std::clamp(health, 1, MaxHealth);  // a player without health cannot be hit
        armor = std::min(armor, PlayerPropertyKeys::MaxArmor);
        untouchableDuration = std::min(untouchableDuration, LongestProtection);
    }
    PlayerPropertyKeys::SetHealth(_roomPlayer, health);
    PlayerPropertyKeys::SetArmor(_roomPlayer, armor);
    PlayerPropertyKeys::SetHelmet(_roomPlayer, hasHelmet);
    PlayerPropertyKeys::SetUntouchable(_roomPlayer, isUntouchable);
    PlayerPropertyKeys::SetUntouchableDuration(_roomPlayer, untouchableDuration);
    PlayerPropertyKeys::SetUntouchableStart(_roomPlayer, info.Time());
    // Not in PostInitialize: a client that was briefly disconnected receives the first hits before that.
    Game::PlayerProps::ClearDamage(_roomPlayer);
    // The first snapshot may have overtaken this call.
    if (IsLocal() || _isPostInitialized) PostInitialize();
}

void PlayerController::CancelUntouchable() {
    if (CheckOwner("give up protection")) {
        NetworkView()->CallBuffered(&PlayerController::CancelUntouchableViaServer);
    }
}
void PlayerController::CancelUntouchableViaServer() {
    PlayerPropertyKeys::SetUntouchable(_roomPlayer, false);
}

void PlayerController::Die() {
    NetworkView()->Call(&PlayerController::DieViaServer);
}
void PlayerController::DieViaServer() {
    const Tarnwick::RoomPlayer player = _roomPlayer;  // the object may have no owner afterwards
    if (IsLocal())
        DropWeaponsAndDestroy(Vector3::Zero);
    else
        SetCharacterVisible(false);
    Hit::HitManager::Instance()->Suicide(player);
}

void PlayerController::DropWeaponsAndDestroy(const Vector3& direction) {
    Guard("dropping the weapons of a dead player", [&] { _weaponryController->DropAll(direction); });
    DestroyPlayer();
}
void PlayerController::DestroyPlayer() {
    if (CheckOwner("leave")) RoomService::Client().Destroy(*NetworkView());
}

// --- Each frame ---

void PlayerController::EachFrame() {
    CallAll(&Controller::OnFrame);
}
void PlayerController::EachLateFrame() {
    CallAll(&Controller::OnLateFrame);
}

void PlayerController::ApplyInput(const PlayerInputSnapshot& input, float deltaTime) {
    _simulationTime += deltaTime;

    Movement::MovementInput movement;
    movement.MoveX = input.MoveX;
    movement.MoveY = input.MoveY;
    movement.Jump = input.Jump;
    movement.Crouch = input.Crouch;

    Aim::AimInput aim;
    aim.Delta = input.Look;

    WeaponryInput weaponry;
    weaponry.TakeSlot = input.WeaponSlot;
    weaponry.Drop = input.Drop;
    weaponry.Flags.FireHeld = input.Fire;
    weaponry.Flags.ReloadPressed = input.Reload;
    weaponry.Flags.AimPressed = input.Aim;
    weaponry.Flags.UseHeld = input.Use;
    weaponry.Flags.SecondActionPressed = input.Inspect;

    const auto isBelowLevel = [this] { return GetTransform()->Position().y < Level::LevelModel::KillHeight; };
    const bool wasBelowLevel = isBelowLevel();
    _aimController->ApplyInput(aim, deltaTime, _simulationTime);
    _movementController->ApplyInput(movement, deltaTime, _simulationTime);
    _bodyAnimationController->ApplyInput({}, deltaTime, _simulationTime);
    _weaponryController->Tick(weaponry, deltaTime, _simulationTime);
    if (isBelowLevel() && !wasBelowLevel) Die();  // once: the server has yet to confirm it
}

std::shared_ptr<PlayerSnapshot> PlayerController::CreateSnapshot() {
    const auto snapshot = std::make_shared<PlayerSnapshot>();
    snapshot->Time = _simulationTime;
    snapshot->Animation = _bodyAnimationController->CreateSnapshot();
    snapshot->Movement = _movementController->CreateSnapshot();
    snapshot->Aim = _aimController->CreateSnapshot();
    snapshot->Weaponry = _weaponryController->CreateSnapshot();
    return snapshot;
}

/// The weapons come last because they depend on the animator and the aim.
void PlayerController::SetSnapshot(const std::shared_ptr<PlayerSnapshot>& snapshot) {
    _bodyAnimationController->SetSnapshot(snapshot->Animation);
    _aimController->SetSnapshot(snapshot->Aim);
    _movementController->SetSnapshot(snapshot->Movement);
    _weaponryController->SetSnapshot(snapshot->Weaponry);
}

// --- View and visibility ---

void PlayerController::SwitchToFpsView() {
    if (_viewMode == Player::ViewMode::FPS) return;
    SetBipedMap(_armsBiped);
    SetViewMode(Player::ViewMode::FPS);
}
void PlayerController::SwitchToTpsView() {
    if (_viewMode == Player::ViewMode::TPS) return;
    SetBipedMap(_characterBiped);
    SetViewMode(Player::ViewMode::TPS);
}

void PlayerController::SetBipedMap(const Ref<Player::BipedMap>& model) {
    const auto trash = PlayerTrash::Instance();
    trash->Restore(model);
    model->GetTransform()->SetLocalPosition(Vector3::Zero);
    model->GetTransform()->SetLocalRotation(Quaternion::Identity);
    if (!_bipedMap.IsEmpty()) trash->Park(_bipedMap);
    _bipedMap = model;
    _lodGroup = ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(model);
    CallAll(&Controller::OnBipedMapChanged, model);
    SetCharacterVisible(_isCharacterVisible);
}

void PlayerController::SetViewMode(Player::ViewMode viewMode) {
    _viewMode = viewMode;
    CallAll(&Controller::SetViewMode, viewMode);
}

void PlayerController::SetCharacterVisible(bool isVisible) {
    _isCharacterVisible = isVisible;
    _weaponryController->SetWeaponsVisible(isVisible);
    _lodGroup->SetVisible(isVisible);
    _hitController->TriggerCollider()->SetEnabled(isVisible);
}

void PlayerController::OnOcclusionBecameVisible() {
    PlayerTrash::Instance()->Restore(_bipedMap);
    _lodGroup->SetVisible(_isCharacterVisible);
    _weaponryController->SetWeaponsVisible(_isCharacterVisible);
}
void PlayerController::OnOcclusionBecameInvisible() {
    PlayerTrash::Instance()->Park(_bipedMap);
    _weaponryController->SetWeaponsVisible(false);
}

int32_t PlayerController::Health() const {
    return PlayerPropertyKeys::Health(_roomPlayer);
}
int32_t PlayerController::Armor() const {
    return PlayerPropertyKeys::Armor(_roomPlayer);
}
bool PlayerController::IsDead() const {
    return PlayerPropertyKeys::IsDead(_roomPlayer);
}
bool PlayerController::HasHelmet() const {
    return PlayerPropertyKeys::HasHelmet(_roomPlayer);
}

}  // namespace Vornhelm::Tarnwick::Player
