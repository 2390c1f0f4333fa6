#include "tarnwick/weapons/bomb/BombController.h"

#include "engine/physics/Physics.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/animation/WeaponAnimationController.h"
#include "tarnwick/weapons/bomb/BombManager.h"
#include "tarnwick/weapons/bomb/BombMap.h"
#include "tarnwick/weapons/bomb/BombParameters.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombController)

using Player::BipedMap;

namespace {

const auto kind = WeaponSnapshotRegistry::Kind::Of<BombSnapshot, LatestSnapshotInterpolator, BombParameters,
                                                   BombController>(WeaponType::Bomb);

// For this many seconds after the bomb was taken or planting was cancelled, the animation of taking it is
// requested if it has not started.
constexpr float TakeRetriggerWindow = 0.1f;

}  // namespace

// --- Set-up ---

void BombController::Setup(const WeaponAssets& assets) {
    WeaponController::Setup(assets);
    _bombParameters = assets.Parameters().As<BombParameters>();
    if (!_bombParameters) throw InvalidCastError(assets.Parameters()->Name() + " is not a bomb");
    _bombMap = ComponentExtensions::GetRequiredComponent<BombMap>(GetObject());
}
void BombController::Initialize(InventoryItemId skinId) {
    WeaponController::Initialize(skinId);
    SetBombState(BombState::None);
    _plantProgress = 0;
}
void BombController::Bind(const Ref<Player::PlayerController>& player) {
    WeaponController::Bind(player);
    Attach();
}

// --- In hand and on the back ---

void BombController::Take(float time) {
    WeaponController::Take(time);
    AnimationController()->SetEnabled(true);  // the base only does this if the bomb was invisible
    SetBombState(BombState::TryToSwitch);
    LodGroup()->Combine();
    Attach();
}
void BombController::Put() {
    WeaponController::Put();
    ApplyCharacterVisibility(true);
    AnimationController()->SetEnabled(false);
    LodGroup()->Combine();
    Attach();
}
void BombController::Attach() {
    if (State() == WeaponHoldState::Secondary) {
        const Vector3PairMessage& place = _bombParameters->Spine2Offset();
        AttachTo(BipedMap::Bone::Spine2, place.Position, place.EulerAngles);
    } else {
        // The hands' clips are made for this position.
        AttachTo(BipedMap::Bone::RightHand, {0.06f, -0.13f, 0.07f}, {0, 90, 90});
    }
}
void BombController::SetViewMode(Player::ViewMode mode) {
    WeaponController::SetViewMode(mode);
    _bombMap->SetLayer(IsFirstPerson() ? GameLayers::FirstPerson : GameLayers::Level);
    Attach();  // to the other view's model
}
/// Players do not see the bomb on their own back.
void BombController::ApplyCharacterVisibility(bool isVisible) {
    SetVisible(isVisible && !(State() == WeaponHoldState::Secondary && IsFirstPerson()));
}

// --- Planting ---

void BombController::SetState(const WeaponStateFlags& flags, float deltaTime, float time) {
    WeaponController::SetState(flags, deltaTime, time);
    UpdateSwitching();
    if (_bombState.Current == BombState::Planting) {
        if (flags.FireHeld)
            ContinuePlanting(deltaTime);
        else
            CancelPlanting();
    } else if (_bombState.Current == BombState::Ready && flags.FireHeld) {
        if (BombManager::Instance()->CheckPlantSite(this)) StartPlanting();
    }
}

void BombController::UpdateSwitching() {
    if (_bombState.Current == BombState::TryToSwitch) {
        SetBombState(BombState::Switching);
    } else if (_bombState.Current == BombState::Switching) {
        const float elapsed = SnapshotTime() - _bombState.ChangeTime;
        if (elapsed > _bombParameters->TakeDuration()) {
            SetBombState(BombState::Ready);
        } else if (elapsed < TakeRetriggerWindow && !BodyAnimation()->IsLayerOneState(ParametersName())) {
            BodyAnimation()->SetActionIndex(Id());
        }
    }
}

void BombController::StartPlanting() {
    SetBombState(BombState::Planting);
    BodyAnimation()->PlantBomb();
    _plantProgress = 0;
    LodGroup()->Separate();
}
void BombController::CancelPlanting() {
    SetBombState(BombState::TryToSwitch);
    LodGroup()->Combine();
}
void BombController::ContinuePlanting(float deltaTime) {
    if (!BombManager::Instance()->IsInBombSite(Owner()->CachedTransform())) return CancelPlanting();
    _plantProgress += deltaTime / _bombParameters->PlantDuration();
    if (_plantProgress >= 1) PlantBomb();
}
Vector3 BombController::FindPlantPosition() const {
    constexpr float room = 0.2f;  // from the bomb's middle to its ends
    const Vector3 hand = GetTransform()->Position();
    Vector3 body = Owner()->CachedTransform()->Position();
    body.y = hand.y;
    const Vector3 offset = hand - body;
    const auto wall = Physics::Raycast(body, offset, offset.Length() + room, Layers::Of(GameLayers::Level));
    return wall ? body + offset.Normalized() * std::max(wall->distance - room, 0.0f) : hand;
}
void BombController::PlantBomb() {
    const auto lookDown = [](const Vector3& place, float length) {
        return Physics::Raycast(place, Vector3::Down, length, Layers::Of(GameLayers::Level));
    };
    auto ground = lookDown(FindPlantPosition(), PlantReach);
    // On a crate, the hand may reach over the edge. Then put the bomb behind the player's heels or, if there
    // is no ground there, elsewhere around the feet.
    const Vector3 waist = Owner()->CachedTransform()->Position() + Vector3::Up;
    const Vector3 behind = -Owner()->CachedTransform()->Forward();
    for (float angle = 0; !ground && angle < 360; angle += 20) {
        ground = lookDown(waist + Quaternion::Euler(0, angle, 0) * behind * 0.31f, 1.3f);
    }
    if (!ground) {
        Log::Of<BombController>().Error("there is no ground below the bomb");
        return;  // the next step tries again
    }
    const auto owner = Owner();
    BombManager::Instance()->PlantBomb(ground->point, owner->CachedTransform()->LocalEulerAngles().y);
    owner->WeaponryController()->TakeWeaponById(WeaponId::Bomb);
}

// --- Synchronization ---

WeaponSnapshotRef BombController::CreateSnapshot() {
    auto snapshot = std::make_shared<BombSnapshot>();
    snapshot->State = _bombState.Current;
    snapshot->Progress = _plantProgress;
    return snapshot;
}
void BombController::SetSnapshot(const WeaponSnapshotRef& snapshot) {
    WeaponController::SetSnapshot(snapshot);
    const auto bomb = std::dynamic_pointer_cast<BombSnapshot>(snapshot);
    if (!bomb) throw InvalidCastError("the snapshot is not a bomb's");
    _plantProgress = bomb->Progress;
    _bombState.Current = bomb->State;
}

float BombController::FillAmount() const {
    return 1 - _plantProgress;
}
float BombController::RemainingTime() const {
    return FillAmount() * _bombParameters->PlantDuration();
}
std::string BombController::ActionText() const {
    return LocalizationTerms::Bomb::Text2().value_or("");
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
