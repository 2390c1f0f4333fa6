#include "tarnwick/weapons/bomb/DefuseKitController.h"

#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/animation/WeaponAnimationController.h"
#include "tarnwick/weapons/bomb/BombManager.h"
#include "tarnwick/weapons/bomb/DefuseKitParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(DefuseKitController)

namespace {

const auto kind =
    WeaponSnapshotRegistry::Kind::Of<DefuseKitSnapshot, void, DefuseKitParameters, DefuseKitController>(
        WeaponType::DefuseKit);

}  // namespace

void DefuseKitController::Initialize(InventoryItemId skinId) {
    KitController::Initialize(skinId);
    _progress = 0;
    _state = _previousState = DefuseKitState::None;
}

const DefuseKitParameters& DefuseKitController::KitParameters() const {
    return dynamic_cast<const DefuseKitParameters&>(*Parameters());
}
double DefuseKitController::ElapsedTime() const {
    return RoomService::Client().ServerTime() - BombManager::Instance()->DefuseStartTime();
}

bool DefuseKitController::CanUse() const {
    return BombManager::HasInstance() && BombManager::Instance()->CanDefuse(KitParameters().DefuseDistance());
}

void DefuseKitController::SetState(const WeaponStateFlags& flags, float deltaTime, float time) {
    KitController::SetState(flags, deltaTime, time);
    if (!BombManager::HasInstance() || BombManager::Instance()->IsDefuseRequestPending()) return;
    if (flags.UseHeld) {
        PlayDefuseStartSound();
        Use();
    } else if (IsInProgress() || BombManager::Instance()->IsLocalSapper()) {
        // Also cancel a request that was granted only after the button was released: otherwise the player
        // would defuse without touching anything.
        Break();
    }
}

void DefuseKitController::Use() {
    const auto manager = BombManager::Instance();
    if (!IsInProgress()) {
        if (!manager->IsLocalSapper()) {
            return manager->StartDefuse(KitParameters().DefuseDistance(), KitParameters().DefuseDuration());
        }
        _state = DefuseKitState::Defusing;
        _progress = 0;
    } else if (CanUse() && manager->IsLocalSapper()) {
        _progress = float(ElapsedTime()) / KitParameters().DefuseDuration();
    } else {
        Break();
    }
}
void DefuseKitController::Break() {
    BombManager::Instance()->BreakDefuse();
    _state = DefuseKitState::None;
}

void DefuseKitController::PlayDefuseStartSound() {
    if (IsInProgress() && _previousState == DefuseKitState::None) {
        AnimationController()->EventController()->PlaySoundEvent(Animation::WeaponEventType::GunLock1);
    }
    _previousState = _state;
}

float DefuseKitController::RemainingTime() const {
    return float(KitParameters().DefuseDuration() - ElapsedTime());
}
std::string DefuseKitController::ActionText() const {
    return LocalizationTerms::Bomb::Text1().value_or("");
}

// --- Synchronization ---

WeaponSnapshotRef DefuseKitController::CreateSnapshot() {
    auto snapshot = std::make_shared<DefuseKitSnapshot>();
    snapshot->State = _state;
    snapshot->Progress = _progress;
    return snapshot;
}
void DefuseKitController::SetSnapshot(const WeaponSnapshotRef& snapshot) {
    KitController::SetSnapshot(snapshot);
    const auto kit = std::dynamic_pointer_cast<DefuseKitSnapshot>(snapshot);
    if (!kit) throw InvalidCastError("the snapshot is not a defuse kit's");
    _progress = kit->Progress;
    _previousState = _state;
    _state = kit->State;
    PlayDefuseStartSound();
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
