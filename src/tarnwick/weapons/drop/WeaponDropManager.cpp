#include "tarnwick/weapons/drop/WeaponDropManager.h"

#include "engine/physics/Physics.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/level/LevelModel.h"
#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/settings/VideoSettingsStore.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/bomb/BombController.h"
#include "tarnwick/weapons/bomb/BombManager.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"
#include "tarnwick/weapons/drop/WeaponDropParameters.h"
#include "tarnwick/weapons/drop/WeaponDropPool.h"
#include "tarnwick/weapons/gun/GunController.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponDropManager)

using Settings::VideoSettingsStore;

// How many objects the pool starts with for each weapon. More are created when needed.
static constexpr int MadeInAdvance = 5;
static constexpr const char* DropParameters = "Settings/WeaponDrops/Parameters";

static const Tarnwick::Log& Log() {
    return Tarnwick::Log::Of<WeaponDropManager>();
}

WeaponDropManager::WeaponDropManager() = default;
WeaponDropManager::~WeaponDropManager() = default;

const RemoteCalls& WeaponDropManager::GetRemoteCalls() const {
    static const auto& calls = *new RemoteCalls{
        {"DropViaServer", &WeaponDropManager::DropViaServer, CallableBy::Anybody, CallEffect::Lasts},
        {"DropImmediatelyViaServer", &WeaponDropManager::DropImmediatelyViaServer, CallableBy::Anybody,
         CallEffect::Lasts},
        {"TakeViaServer", &WeaponDropManager::TakeViaServer, CallableBy::Anybody, CallEffect::Lasts},
        {"ClearViaServer", &WeaponDropManager::ClearViaServer, CallableBy::Master, CallEffect::Lasts}};
    return calls;
}

// --- Set-up ---

Routine WeaponDropManager::PrepareDrops(std::vector<AssetRef<WeaponParameters>> weapons) {
    Realtime::List ids;
    for (const auto& weapon : weapons) ids.emplace_back(weapon->Id());
    co_yield InstantiationRoutine(std::move(ids));
}

void WeaponDropManager::PostInitialize(const Realtime::List& data) {
    if (_pool) return;
    std::vector<WeaponId> ids;
    for (const Realtime::Value& id : data) ids.push_back(WeaponId(id.As<std::uint8_t>()));
    _pool = std::make_unique<WeaponDropPool>(WeaponResources::LoadParametersOfIds(ids), MadeInAdvance,
                                             ResourceLoader::Load<WeaponDropParameters>(DropParameters),
                                             GetTransform());
    VideoSettingsStore::Instance().AddModelLodChanged({this, &WeaponDropManager::OnModelLodChanged});
}
void WeaponDropManager::Reserve(WeaponId id, int count) {
    if (_pool->Contains(id)) _pool->Reserve(id, count);
}
void WeaponDropManager::OnModelLodChanged() {
    _pool->RebuildLods();
}

void WeaponDropManager::OnReturnToPool() {
    SceneNetworkBehavior::OnReturnToPool();
    ClearLocal(0);
}
void WeaponDropManager::WhenDestroyed() {
    SceneNetworkBehavior::WhenDestroyed();
    VideoSettingsStore::Instance().RemoveModelLodChanged({this, &WeaponDropManager::OnModelLodChanged});
}

// --- The local player ---

int32_t WeaponDropManager::BoundViewId() const {
    return _boundWeaponry ? _boundWeaponry->NetworkView()->ViewId() : 0;
}
void WeaponDropManager::CheckReady() const {
    if (!_pool) throw InvalidOperationError("the match has no weapons that can be dropped");
    if (BoundViewId() <= 0) throw InvalidOperationError("there is no player who could drop or take weapons");
}

WeaponDropMessage WeaponDropManager::BuildDropMessage(const Ref<WeaponController>& weapon,
                                                      const Vector3& direction) const {
    if (!weapon) throw ArgumentNullError("no weapon to drop was given");
    CheckReady();
    WeaponDropMessage message;
    message.Generation = _generation;
    message.WeaponId = weapon->Id();
    message.SkinId = weapon->SkinId();
    message.Direction = direction;
    message.Position = weapon->GetTransform()->Position();
    message.Rotation = weapon->GetTransform()->Rotation().EulerAngles();
    message.DropperViewId = BoundViewId();
    if (const auto gun = weapon.As<Gun::GunController>()) {
        message.MagazineAmmo = gun->MagazineAmmo();
        message.ReserveAmmo = gun->ReserveAmmo();
    }
    // Keep the weapon on the player's side of walls: the hand may reach through one, or be so close to it
    // that the first physics step would take the weapon through.
    constexpr float room = 0.25f;  // metres
    const Vector3 body = _boundWeaponry->GetComponent<Collider>()->WorldBounds().center;
    const Vector3 offset = message.Position - body;
    const auto wall = Physics::Raycast(body, offset, offset.Length() + room,
                                       Layers::Of(GameLayers::Level) | Layers::Of(GameLayers::Barrier));
    if (wall) message.Position = body + offset.Normalized() * std::max(wall->distance - room, 0.f);
    return message;
}

void WeaponDropManager::Drop(const Ref<WeaponController>& weapon, const Vector3& direction) {
    const WeaponDropMessage message = BuildDropMessage(weapon, direction);
    if (_requestPending) return Log().Debug("a drop was requested while another request is pending");
    _requestPending = true;
    NetworkView()->CallBuffered(&WeaponDropManager::DropViaServer, WriteMessage(message));
}
void WeaponDropManager::DropImmediately(const Ref<WeaponController>& weapon, const Vector3& direction) {
    NetworkView()->CallBuffered(&WeaponDropManager::DropImmediatelyViaServer,
                                WriteMessage(BuildDropMessage(weapon, direction)));
}

void WeaponDropManager::Take(int dropNumber) {
    CheckReady();
    if (_requestPending) return Log().Debug("a pickup was requested while another request is pending");
    const DropRef drop = GetDrop(dropNumber);
    if (!drop) return Log().DebugFormat("drop {0} cannot be taken: it is gone", dropNumber);
    if (!TakeFilter(drop->WeaponId())) return;
    WeaponTakeMessage message;
    message.DropNumber = dropNumber;
    message.TakerViewId = BoundViewId();
    _requestPending = true;
    NetworkView()->CallBuffered(&WeaponDropManager::TakeViaServer, WriteMessage(message));
}

// --- The master client ---

void WeaponDropManager::ClearAll() {
    if (!RoomService::Client().IsMaster()) {
        throw InvalidOperationError("only the master client can remove the dropped weapons");
    }
    NetworkView()->RemoveBufferedCalls();
    // Only change the generation when the call comes back, as on the other clients: the call is lost if
    // another client has become master in the meantime.
    NetworkView()->CallBuffered(&WeaponDropManager::ClearViaServer, _generation + 1);
}

// --- All clients ---

void WeaponDropManager::ClearLocal(int32_t generation) {
    _generation = generation;
    _dropCounter = 0;
    for (const DropRef& drop : std::exchange(_drops, {}).Values()) _pool->ReturnToPool(drop);
    _cleared.Raise();
    _requestPending = false;
}

bool WeaponDropManager::IsValid(const WeaponDropMessage& message, int32_t dropper) const {
    if (!_pool->Contains(message.WeaponId) || message.Position.Length() > Level::LevelModel::MaxRadius)
        return false;
    if (message.WeaponId == WeaponId::Bomb) {
        return Bomb::BombManager::HasInstance() &&
               Bomb::BombManager::Instance()->CarrierActorNumber() == dropper;
    }
    return true;
}

void WeaponDropManager::ApplyDrop(const WeaponDropMessage& message, int32_t dropper) {
    const int number = _dropCounter++;
    const DropRef drop = _pool->GetFromPool(message.WeaponId);
    drop->Initialize(number, message.SkinId, dropper);
    drop->GetObject()->SetActive(true);
    drop->ApplyDropMessage(message);
    _drops.Set(number, drop);
    _dropped.Raise(drop, message);
}
void WeaponDropManager::ApplyLocally(const WeaponDropMessage& message) {
    ApplyDrop(message, 0);
}

void WeaponDropManager::DropViaServer(const Bytes& bytes, const Realtime::MessageInfo& info) {
    const auto message = ReadMessage<WeaponDropMessage>(bytes);
    if (OwnerOfViewId(message.DropperViewId) != info.senderActorNumber) {
        throw ArgumentError("a weapon was dropped in another player's name");
    }
    if (IsFromLocalPlayer(info)) _requestPending = false;
    DropImmediatelyViaServer(bytes, info);
    if (_dropSettings && BoundViewId() == message.DropperViewId) {
        _dropSettings->OnWeaponDropped(*_pool->GetParameters(message.WeaponId));
    }
}

void WeaponDropManager::DropImmediatelyViaServer(const Bytes& bytes, const Realtime::MessageInfo& info) {
    const auto message = ReadMessage<WeaponDropMessage>(bytes);
    if (message.Generation != _generation) return;  // from before the last clearing
    if (!IsValid(message, info.senderActorNumber)) {
        SkipDrop();
        throw ArgumentError(
            Format("player {0} cannot drop this {1}", info.senderActorNumber, message.WeaponId));
    }
    const auto lying =
        std::ranges::count(_drops.Values(), info.senderActorNumber, &WeaponDropController::Dropper);
    if (lying < MaxDropsPerPlayer || message.WeaponId == WeaponId::Bomb) {
        ApplyDrop(message, info.senderActorNumber);
    } else {
        SkipDrop();
    }
}

void WeaponDropManager::TakeViaServer(const Bytes& bytes, const Realtime::MessageInfo& info) {
    const auto message = ReadMessage<WeaponTakeMessage>(bytes);
    if (OwnerOfViewId(message.TakerViewId) != info.senderActorNumber) {
        throw ArgumentError("a weapon was taken in another player's name");
    }
    if (IsFromLocalPlayer(info)) _requestPending = false;
    const DropRef drop = GetDrop(message.DropNumber);
    if (!drop) return Log().DebugFormat("drop {0} is already gone", message.DropNumber);
    if (!info.isReplayed) drop->PlayTakeSound();
    const WeaponDropMessage dropped = drop->Message();
    _drops.Remove(message.DropNumber);
    _pool->ReturnToPool(drop);
    const auto slot = WeaponIdExtension::GetSlot(dropped.WeaponId);
    if (BoundViewId() == message.TakerViewId && _boundWeaponry->IsSlotEmpty(slot)) {
        GiveToBoundPlayer(dropped);
    } else if (IsFromLocalPlayer(info)) {
        // The player has died or bought another weapon since the request: drop this one again.
        NetworkView()->CallBuffered(&WeaponDropManager::DropImmediatelyViaServer, WriteMessage(dropped));
    }
    _taken.Raise(message, dropped);
}

void WeaponDropManager::GiveToBoundPlayer(const WeaponDropMessage& message) {
    const Ref<WeaponController> weapon = WeaponManager::Instance()->Get(message.WeaponId, message.SkinId);
    if (const auto gun = weapon.As<Gun::GunController>()) {
        const Gun::Ammunition& full = gun->Parameters().As<Gun::GunParameters>()->Ammunition();
        const auto limit = [](int rounds, int most) { return std::int16_t(std::clamp(rounds, 0, most)); };
        gun->SetReserveAmmo(limit(message.ReserveAmmo, full.GetCapacity()));
        gun->SetMagazineAmmo(limit(message.MagazineAmmo, full.GetMagazineCapacity()));
    }
    // A weapon that is picked up while planting must not replace the bomb in hand.
    const auto bomb = _boundWeaponry->CurrentWeapon().As<Bomb::BombController>();
    const bool isSwitching = Settings::GameSettingsStore::Instance().Settings()->SwitchWeaponOnPickup &&
                             !(bomb && bomb->IsInProgress());
    _boundWeaponry->SetWeapon(weapon,
                              isSwitching ? WeaponSetMode::SetAndTakeByPriority : WeaponSetMode::OnlySet);
    if (_dropSettings) _dropSettings->OnWeaponTaken(*_pool->GetParameters(message.WeaponId));
}

WeaponDropManager::DropRef WeaponDropManager::GetDrop(int dropNumber) const {
    const DropRef* const drop = _drops.Find(dropNumber);
    return drop ? *drop : DropRef();
}

}  // namespace Vornhelm::Tarnwick::Inventory
