#include "tarnwick/weapons/WeaponryController.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/WeaponChangeListener.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/sync/WeaponrySnapshot.h"
#include "tarnwick/weapons/KitController.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponSoundController.h"
#include "tarnwick/weapons/WeaponTakeController.h"
#include "tarnwick/weapons/bomb/BombWeaponryController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponryController)

using Slots = WeaponIdExtension;

void WeaponryController::WhenCreated() {
    GetObject()->AddComponent<WeaponTakeController>();
    GetObject()->AddComponent<Bomb::BombWeaponryController>();
}

void WeaponryController::OnReset() {
    Controller::OnReset();
    _owner = ComponentExtensions::GetRequiredComponent<Player::PlayerController>(GetObject());
    _time = _owner->SimulationTime();
    _changeListeners = GetComponents<Player::WeaponChangeListener>();
}

Ref<WeaponryController> WeaponryController::FindByView(int32_t viewId) {
    const auto* const view = dynamic_cast<Tarnwick::NetworkView*>(RoomService::Client().FindView(viewId));
    return view ? view->GetComponent<WeaponryController>() : nullptr;
}

// --- The player's weapons ---

bool WeaponryController::HasWeapon(WeaponId id) const {
    return std::ranges::any_of(GetWeapons(), [=](const WeaponRef& weapon) { return weapon->Id() == id; });
}
Ref<KitController> WeaponryController::Kit() const {
    return _kit.As<KitController>();
}

// --- Getting weapons ---

void WeaponryController::SetWeapon(const WeaponRef& weapon, WeaponSetMode mode) {
    if (const auto kit = weapon.As<KitController>()) {
        SetKit(kit);
        kit->Bind(_owner);
        return;
    }
    const std::uint8_t slot = weapon->Slot();
    const bool takes = mode == WeaponSetMode::SetAndTake || slot == _currentSlot ||
                       (mode == WeaponSetMode::SetAndTakeByPriority && slot < _currentSlot);
    if (!IsSlotEmpty(slot)) DropSlotImmediately(slot, EyeForward());
    _slots.Set(slot, weapon);
    weapon->Bind(_owner);
    if (takes)
        TakeWeapon(slot);
    else
        weapon->Put();
    WeaponManager::Instance()->RaiseWeaponSet(weapon);
}
void WeaponryController::SetWeaponById(WeaponId id, WeaponSetMode mode) {
    SetWeapon(WeaponManager::Instance()->GetWithEquippedSkin(id), mode);
}
void WeaponryController::SetKit(const Ref<KitController>& kit) {
    _kit = kit;
}

// --- Taking weapons in hand ---

void WeaponryController::TakeWeapon(std::uint8_t slot) {
    const WeaponRef weapon = _slots.At(slot);
    PutCurrentWeapon();
    _currentWeapon = weapon;
    _currentSlot = slot;
    weapon->Take(_time);
    weapon->ApplyCharacterVisibility(_weaponsVisible);
    HideFirstPersonView();
    _owner->BodyAnimationController()->SetActionIndex(weapon->Id());
    NotifyWeaponChanged();
}
void WeaponryController::PutCurrentWeapon() {
    if (!_currentWeapon) return;
    if (_currentWeapon->HasUnsentEvents()) _unsentSnapshot = CreateSnapshot();
    _currentWeapon->Put();
}
void WeaponryController::NotifyWeaponChanged() {
    for (const auto& listener : _changeListeners) listener->OnWeaponChanged(_currentWeapon);
}
void WeaponryController::SelectSlot(std::uint8_t slot) {
    if (!IsSlotEmpty(slot) && slot != _currentSlot) TakeWeapon(slot);
}
void WeaponryController::TakeDefaultWeapon() {
    for (const std::uint8_t slot : {Slots::PrimarySlot, Slots::PistolSlot}) {
        if (!IsSlotEmpty(slot)) return SelectSlot(slot);
    }
    SelectSlot(Slots::KnifeSlot);
}

// --- Losing weapons ---

void WeaponryController::TakeWeaponById(WeaponId id) {
    for (const WeaponRef& weapon : GetWeapons()) {
        if (weapon->Id() != id) continue;
        _ignoresHeldFire = weapon == _currentWeapon;
        return RemoveSlotIfHeld(weapon->Slot());
    }
    Log::Of<WeaponryController>().Debug(Format("the player has no {0} to remove", id));
}
void WeaponryController::RemoveSlotIfHeld(std::uint8_t slot) {
    if (IsSlotEmpty(slot)) return;
    RemoveSlot(slot);
    if (!_currentWeapon) TakeDefaultWeapon();
}
void WeaponryController::RemoveSlot(std::uint8_t slot) {
    const WeaponRef weapon = _slots.At(slot);
    if (slot == _currentSlot) {
        PutCurrentWeapon();
        _currentWeapon = nullptr;
        _currentSlot = NoSlot;  // so that the same slot can be taken again
    }
    _slots.Remove(slot);
    WeaponManager::Instance()->Return(weapon);
}
void WeaponryController::DropSlot(std::uint8_t slot) {
    if (!WeaponDropManager::HasInstance()) return;
    const auto drops = WeaponDropManager::Instance();
    if (drops->RequestPending()) return;
    drops->Drop(_slots.At(slot), EyeForward());
    RemoveSlotIfHeld(slot);
}
void WeaponryController::DropSlotImmediately(std::uint8_t slot, const Vector3& direction) {
    const WeaponRef weapon = _slots.At(slot);
    if (WeaponDropManager::HasInstance() && weapon->CanDrop()) {
        WeaponDropManager::Instance()->DropImmediately(weapon, direction);
    }
    RemoveSlot(slot);
}
void WeaponryController::DropAll(const Vector3& direction) {
    if (!WeaponDropManager::HasInstance()) return;
    for (const WeaponRef& weapon : GetWeapons()) {
        if (weapon->CanDrop()) DropSlotImmediately(weapon->Slot(), direction);
    }
    if (_currentWeapon) return;
    TakeDefaultWeapon();
    // Dead players must not hear themselves draw the knife.
    const auto sounds = _currentWeapon ? _currentWeapon->GetComponent<WeaponSoundController>() : nullptr;
    if (sounds) sounds->Put();
}

// --- Visibility and line of sight ---

void WeaponryController::SetWeaponsVisible(bool areVisible) {
    _weaponsVisible = areVisible;
    for (const auto& [slot, weapon] : _slots) weapon->ApplyCharacterVisibility(areVisible);
}
Vector3 WeaponryController::EyePosition() const {
    return _owner->MainCameraHolder()->Position();
}
Vector3 WeaponryController::EyeForward() const {
    return _owner->MainCameraHolder()->Forward();
}

void WeaponryController::SetFirstPersonViewHidden(bool isHidden) {
    _firstPersonViewHidden = isHidden;
    if (const auto& holder = _owner->FpsCameraHolder()) holder->SetActive(!isHidden);
}
void WeaponryController::RefreshFirstPersonView() {
    if (!_firstPersonViewHidden || !_currentWeapon) return;
    const bool isLeaving =
        _owner->BodyAnimationController()->IsLayerOneLeavingActionState(_currentWeapon->ParametersName());
    if (!isLeaving) SetFirstPersonViewHidden(false);
}

// --- Steps and snapshots ---

void WeaponryController::Tick(const Player::WeaponryInput& input, float deltaTime, float time) {
    _time = time;
    RefreshFirstPersonView();
    if (input.TakeSlot != -1) SelectSlot(std::uint8_t(input.TakeSlot));
    if (!_currentWeapon) return;
    WeaponStateFlags flags = input.Flags;
    _ignoresHeldFire = _ignoresHeldFire && flags.FireHeld;
    if (_ignoresHeldFire) flags.FireHeld = false;
    _currentWeapon->SetState(flags, deltaTime, time);
    if (input.Drop && _currentWeapon && _currentWeapon->CanDrop()) DropSlot(_currentSlot);
    if (_kit) _kit->SetState(flags, deltaTime, time);
}

WeaponryController::WeaponrySnapshotRef WeaponryController::CreateSnapshot() {
    if (_unsentSnapshot) {
        _unsentSnapshot->Time = _time;
        return std::exchange(_unsentSnapshot, nullptr);
    }
    auto snapshot = std::make_shared<Player::WeaponrySnapshot>();
    snapshot->Time = _time;
    for (const auto& [slot, weapon] : _slots) {
        Player::WeaponSlotState state;
        state.Slot = slot;
        state.WeaponId = weapon->Id();
        state.SkinId = weapon->SkinId();
        snapshot->Slots.push_back(state);
    }
    snapshot->CurrentSlot = _currentSlot;
    if (_currentWeapon) {
        snapshot->CurrentWeaponType = _currentWeapon->Type();
        snapshot->CurrentWeapon = _currentWeapon->CreateSnapshot();
    }
    if (_kit) {
        snapshot->KitType = _kit->Type();
        snapshot->KitWeaponId = _kit->Id();
        snapshot->Kit = _kit->CreateSnapshot();
    }
    return snapshot;
}

void WeaponryController::SetSnapshot(const WeaponrySnapshotRef& snapshot) {
    _time = snapshot->Time;
    ApplySlotSnapshot(*snapshot);
    ApplyKitSnapshot(*snapshot);
    if (IsFps()) RefreshFirstPersonView();
}

void WeaponryController::AddEvents(const Player::WeaponrySnapshot& snapshot) {
    const auto* const state = snapshot.FindCurrentSlotState();
    if (_currentWeapon && state && state->WeaponId == _currentWeapon->Id()) {
        _currentWeapon->AddEvents(*snapshot.CurrentWeapon);
    }
}

void WeaponryController::ApplySlotSnapshot(const Player::WeaponrySnapshot& snapshot) {
    bool hasChanged = false;
    const auto isListed = [&](std::uint8_t slot) {
        return std::ranges::find(snapshot.Slots, slot, &Player::WeaponSlotState::Slot) !=
               snapshot.Slots.end();
    };
    for (const std::uint8_t slot : _slots.Keys()) {
        if (isListed(slot)) continue;
        RemoveSlot(slot);
        hasChanged = true;
    }
    for (const Player::WeaponSlotState& state : snapshot.Slots) {
        if (const WeaponRef* const held = _slots.Find(state.Slot)) {
            if ((*held)->Id() == state.WeaponId && (*held)->SkinId() == state.SkinId) continue;
            RemoveSlot(state.Slot);
        }
        const WeaponRef weapon = WeaponManager::Instance()->Get(state.WeaponId, state.SkinId);
        weapon->Bind(_owner);
        _slots.Set(state.Slot, weapon);
        hasChanged = true;
    }

    const WeaponRef* const current = _slots.Find(snapshot.CurrentSlot);
    _currentWeapon = current ? *current : nullptr;
    _currentSlot = snapshot.CurrentSlot;
    if (_currentWeapon && _currentWeapon->State() != WeaponController::WeaponHoldState::Primary) {
        _currentWeapon->Take(_time);
        NotifyWeaponChanged();
        HideFirstPersonView();
        hasChanged = true;
    }
    for (const auto& [slot, weapon] : _slots) {
        if (weapon == _currentWeapon || weapon->State() == WeaponController::WeaponHoldState::Secondary)
            continue;
        weapon->Put();
        hasChanged = true;
    }
    if (_currentWeapon && snapshot.CurrentWeapon) _currentWeapon->SetSnapshot(snapshot.CurrentWeapon);
    if (hasChanged) SetWeaponsVisible(_weaponsVisible);
}

void WeaponryController::ApplyKitSnapshot(const Player::WeaponrySnapshot& snapshot) {
    if (!snapshot.Kit || (_kit && _kit->Id() != snapshot.KitWeaponId)) ReturnKit();
    if (!snapshot.Kit) return;
    if (!_kit) {
        _kit = WeaponManager::Instance()->Get(snapshot.KitWeaponId, Main::Inventory::InventoryItemId::None);
        _kit->Bind(_owner);
    }
    _kit->SetSnapshot(snapshot.Kit);
}
void WeaponryController::ReturnKit() {
    if (_kit) WeaponManager::Instance()->Return(_kit);
    _kit = nullptr;
}

// --- Hooks ---

void WeaponryController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    _time = _owner->SimulationTime();  // the pooled character may have been another player's
    SetWeapon(WeaponManager::Instance()->GetKnife(), WeaponSetMode::SetAndTake);
}

void WeaponryController::SetViewMode(Player::ViewMode viewMode) {
    Controller::SetViewMode(viewMode);
    for (const auto& [slot, weapon] : _slots) weapon->SetViewMode(viewMode);
    if (_kit) _kit->SetViewMode(viewMode);
}

void WeaponryController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
    const Ref<Transform> hand = map->GetBone(Player::BipedMap::Bone::RightHand);
    for (const auto& [slot, weapon] : _slots) {
        weapon->GetTransform()->SetParent(hand, false);
        weapon->SetBipedMap(map);
    }
}

void WeaponryController::OnReturnToPool() {
    Controller::OnReturnToPool();
    for (const WeaponRef& weapon : GetWeapons()) WeaponManager::Instance()->Return(weapon);
    _slots.Clear();
    _currentWeapon = nullptr;
    _currentSlot = NoSlot;
    _ignoresHeldFire = false;
    _unsentSnapshot = nullptr;
    ReturnKit();
    SetFirstPersonViewHidden(false);
}

void WeaponryController::OnAimApplied() {
    if (_currentWeapon) _currentWeapon->RunPendingFirstPersonAction();
}
void WeaponryController::OnAimUpdated() {
    if (_currentWeapon) _currentWeapon->RunPendingThirdPersonAction();
}
void WeaponryController::OnAnimatorStateApplied() {
    if (_currentWeapon) _currentWeapon->SyncAnimation();
}

}  // namespace Vornhelm::Tarnwick::Inventory
