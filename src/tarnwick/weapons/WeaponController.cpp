#include "tarnwick/weapons/WeaponController.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/weapons/Controller.h"
#include "tarnwick/weapons/WeaponSoundController.h"
#include "tarnwick/weapons/animation/WeaponAnimationController.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"
#include "tarnwick/weapons/model/WeaponMap.h"
#include "tarnwick/weapons/model/WeaponMaterialController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponController)

using Player::AnimatorStates;

// Snapshot times below this mean that there was no snapshot yet. The first interval is this short.
static constexpr float NoTime = 0.00001f;
static constexpr float LongestInterval = 0.5f;

void WeaponController::Setup(const WeaponAssets& assets) {
    _parameters = assets.Parameters();
    _animationParameters = assets.AnimationParameters();
    _slot = WeaponIdExtension::GetSlot(Id());

    const Ref<SceneObject> object = GetObject();
    _lodGroup = ComponentExtensions::GetRequiredComponent<WeaponLodGroup>(object);
    _weaponMap = ComponentExtensions::GetRequiredComponent<Inventory::WeaponMap>(object);
    _weaponMap->Initialize();
    _components = GetComponents<Controller>();
    for (const Ref<Controller>& component : _components) component->Setup(assets);

    ComponentExtensions::GetRequiredComponent<WeaponSoundController>(object);
    _animationController =
        ComponentExtensions::GetRequiredComponent<Animation::WeaponAnimationController>(object);
    _materialController = ComponentExtensions::GetRequiredComponent<WeaponMaterialController>(object);
    _materialController->SetWeapon(Id());
}

void WeaponController::Initialize(InventoryItemId skinId) {
    _snapshotTime = 0;
    _snapshotInterval = NoTime;
    for (const Ref<Controller>& component : _components) component->Initialize(skinId);
    _materialController->Initialize(skinId);
}

void WeaponController::Bind(const Ref<Player::PlayerController>& player) {
    _state = WeaponHoldState::NotStated;
    _owner = player;
    _snapshotTime = player->SimulationTime();
    _bodyAnimation = player->BodyAnimationController();
    for (const Ref<Controller>& component : _components)
        component->SetPlayerTransform(player->CachedTransform());
    SetViewMode(player->ViewMode());
    SetBipedMap(player->BipedMap());
}

void WeaponController::AttachTo(Player::BipedMap::Bone bone, const Vector3& position, const Vector3& angles) {
    const Ref<Transform> holder = _owner->BipedMap()->GetBone(bone);
    GetTransform()->SetParent(holder, false);
    GetTransform()->SetLocalPosition(position);
    GetTransform()->SetLocalEulerAngles(angles);
    GetTransform()->SetLocalScale(Vector3::One);
}

void WeaponController::AttachToHand() {
    // The hands' clips are made for this position.
    AttachTo(Player::BipedMap::Bone::RightHand, {0.085f, -0.035f, 0}, {0, 90, 90});
}

void WeaponController::OnReturnToPool() {
    for (const Ref<Controller>& component : _components) component->OnReturnToPool();
    _materialController->OnReturnToPool();
    _pendingFirstPersonAction = {};
    _pendingThirdPersonAction = {};
}

const std::string& WeaponController::ParametersName() const {
    return _parameters->Name();
}
WeaponController::InventoryItemId WeaponController::SkinId() const {
    return _materialController->SkinId();
}

void WeaponController::Take(float time) {
    _snapshotTime = time;
    _state = WeaponHoldState::Primary;
    // The last gun's recoil may still tilt the camera.
    _owner->MainCameraHolder()->SetLocalRotation(Quaternion::Identity);
    for (const Ref<Controller>& component : _components) component->Take();
    SetVisible(true);
}

void WeaponController::Put() {
    _state = WeaponHoldState::Secondary;
    for (const Ref<Controller>& component : _components) component->Put();
    SetVisible(false);
}

void WeaponController::SetState(const WeaponStateFlags& flags, float deltaTime, float time) {
    _stateFlags = flags;
    _snapshotInterval = deltaTime;
    _stepStart = std::exchange(_snapshotTime, time);
}

void WeaponController::SetViewMode(Player::ViewMode mode) {
    if (mode == Player::ViewMode::None) throw ArgumentError("a weapon needs a view mode");
    _viewMode = mode;
    const bool isFirst = IsFirstPerson();
    _weaponMap->SetLayer(isFirst ? GameLayers::FirstPerson : GameLayers::Level);
    _lodGroup->SetLevel(isFirst ? WeaponLodGroup::FirstPersonLevel : WeaponLodGroup::ThirdPersonLevel);
    for (const Ref<Controller>& component : _components) component->SetViewMode(mode);
    _materialController->Refresh();
}

void WeaponController::SetBipedMap(const Ref<Player::BipedMap>& map) {
    for (const Ref<Controller>& component : _components) component->SetBipedMap(map);
}

void WeaponController::SetVisible(bool isVisible) {
    if (isVisible == _isVisible) return;
    _isVisible = isVisible;
    _animationController->SetEnabled(isVisible);
    _lodGroup->SetVisible(isVisible);
}

void WeaponController::ApplyCharacterVisibility(bool isVisible) {
    SetVisible(isVisible && _state == WeaponHoldState::Primary);
}

bool WeaponController::IsOwnerVisible() const {
    const auto occlusion = _owner->OcclusionController();
    return !occlusion || occlusion->IsVisible();
}

void WeaponController::SyncAnimation() {
    const auto* const shown = _bodyAnimation->GetLayerState(AnimatorStates::WeaponLayer);
    if (!shown) return;
    // A state from the network may have to wait until the character's own animator shows it.
    const bool isReceived = shown != _bodyAnimation->GetCurrentLayerState(AnimatorStates::WeaponLayer);
    const bool isForced =
        IsFirstPerson() ? _animationParameters->ForceUpdate : _animationParameters->ForceUpdateInTpsView;
    if (isReceived && isForced) {
        _bodyAnimation->AddLateAction({this, [this] {
                                           const auto* const live = _bodyAnimation->GetCurrentLayerState(
                                               AnimatorStates::WeaponLayer);
                                           if (live)
                                               PlayAnimation(live->StateHash, live->NormalizedTime, true);
                                       }});
    } else {
        PlayAnimation(shown->StateHash, shown->NormalizedTime, !isReceived);
    }
}

void WeaponController::PlayAnimation(int32_t state, float time, bool isForced) {
    _animationController->Play(state, time, IsOwnerVisible(), _snapshotInterval, isForced);
}

void WeaponController::SetSnapshot(const WeaponSnapshotRef& snapshot) {
    _snapshotInterval =
        _snapshotTime < NoTime ? NoTime : std::min(snapshot->Time - _snapshotTime, LongestInterval);
    _snapshotTime = snapshot->Time;
}

void WeaponController::Run(Action<>& pending) {
    if (const Action<> action = std::exchange(pending, {})) action();
}

}  // namespace Vornhelm::Tarnwick::Inventory
