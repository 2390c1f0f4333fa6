#include "tarnwick/weapons/bomb/BombManager.h"

#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"
#include "tarnwick/level/BombSite.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/bomb/BombController.h"
#include "tarnwick/weapons/bomb/BombEventsListener.h"
#include "tarnwick/weapons/bomb/BombExtendedParameters.h"
#include "tarnwick/weapons/bomb/BombIndicator.h"
#include "tarnwick/weapons/bomb/BombParameters.h"
#include "tarnwick/weapons/bomb/BombSoundParameters.h"
#include "tarnwick/weapons/bomb/DefuseKitParameters.h"
#include "tarnwick/weapons/bomb/PlantedBombController.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombManager)

using Game::PlayerProps;
using Game::Team;
using Player::PlayerPropertyKeys;

namespace {

// The maximum distance from the bomb when another player plants or defuses it, in metres. CouldBeNear also
// allows for how far they may have run since this client last saw them.
constexpr float MaxPlanterDistance = 7;
constexpr float MaxSapperDistance = 30;

double Now() {
    return RoomService::Client().ServerTime();
}
Tarnwick::NetworkView* FindView(int32_t viewId) {
    return dynamic_cast<Tarnwick::NetworkView*>(RoomService::Client().FindView(viewId));
}

}  // namespace

// --- Set-up ---

void BombManager::WhenCreated() {
    _bombSites = SceneObject::FindAllAnywhere<BombSite>();
    if (_bombSites.empty()) throw InvalidOperationError("the level has no bomb site");
    if (WeaponDropManager::HasInstance())
        BindWeaponDropManager();
    else
        WeaponDropManager::InstanceRegistered().Add({this, &BombManager::BindWeaponDropManager});
}
void BombManager::BindWeaponDropManager() {
    const auto drops = WeaponDropManager::Instance();
    drops->SubscribeDropped({this, &BombManager::OnWeaponDropped});
    drops->SubscribeDropChanged({this, &BombManager::OnWeaponTaken});
}

void BombManager::PostInitialize(const Realtime::List&) {
    _parameters = WeaponResources::LoadParameters(WeaponId::Bomb).As<BombParameters>();
    _extendedParameters = WeaponResources::Load<BombExtendedParameters>(WeaponId::Bomb);
    const auto object = SceneObject::Create("PlantedBomb", GetTransform());
    _plantedBomb = object->AddComponent<PlantedBombController>();
    _plantedBomb->Initialize(_parameters,
                             WeaponResources::LoadSoundParameters(WeaponId::Bomb).As<BombSoundParameters>(),
                             _extendedParameters);
    RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(this));
}

void BombManager::OnReturnToPool() {
    SceneNetworkBehavior::OnReturnToPool();
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
    if (!_plantedBomb) return;
    ResetState();
    Destroy(_plantedBomb->GetObject());
    _plantedBomb = nullptr;
}

void BombManager::WhenDestroyed() {
    SceneNetworkBehavior::WhenDestroyed();
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
}

void BombManager::BindPlayer(const Ref<WeaponryController>& weaponry,
                             const Ref<Player::Hit::PlayerHitController>& hit) {
    if (!weaponry) throw ArgumentNullError("no weaponry was given");
    if (!hit) throw ArgumentNullError("no hit controller was given");
    _boundWeaponry = weaponry;
    _boundHitController = hit;
    if (IsLocalCarrier()) {
        GiveBombToLocalPlayer();
    } else if (weaponry->HasWeapon(WeaponId::Bomb)) {
        weaponry->TakeWeaponById(WeaponId::Bomb);
    }
}
void BombManager::UnbindPlayer(const Ref<WeaponryController>& weaponry) {
    if (_boundWeaponry != weaponry) return;
    _boundWeaponry = nullptr;
    _boundHitController = nullptr;
}

// --- A new round ---

void BombManager::Clear() {
    if (!RoomService::Client().IsMaster())
        throw InvalidOperationError("only the master client can remove the bomb");
    NetworkView()->RemoveBufferedCalls();
    NetworkView()->CallBuffered(&BombManager::ClearViaServer);
}
void BombManager::ClearViaServer() {
    RemoveBombFromLocalPlayer();
    ResetState();
}
void BombManager::ResetState() {
    _carrierViewId = BombNotCreated;
    _sapperViewId = Nobody;
    _isDefuseRequestPending = _doneRequested = _isFinished = _isDefused = false;
    _plantedBomb->ResetBomb();
}

// --- The carrier ---

bool BombManager::HasBomb() const {
    return _carrierViewId != BombNotCreated;
}
bool BombManager::IsLocalCarrier() const {
    return _boundWeaponry && _boundWeaponry->NetworkView()->ViewId() == _carrierViewId;
}
bool BombManager::IsCarrier(const RoomPlayer& player) const {
    return player && player->ActorNumber() == CarrierActorNumber();
}
bool BombManager::IsBombView(const Ref<Tarnwick::NetworkView>& view) const {
    return view && view->ViewId() == _carrierViewId;
}
int32_t BombManager::CarrierActorNumber() const {
    return OwnerOfViewId(_carrierViewId);
}
Ref<WeaponryController> BombManager::GetCarrierWeaponry() const {
    return WeaponryController::FindByView(_carrierViewId);
}

void BombManager::CreateBombForLocalCarrier() {
    if (!_boundWeaponry) throw InvalidOperationError("a player without a character cannot carry the bomb");
    if (HasBomb()) throw InvalidOperationError("the round already has a bomb");
    NetworkView()->CallBuffered(&BombManager::SetInitBomberIsMeViaServer,
                                _boundWeaponry->NetworkView()->ViewId(), _boundWeaponry->EyePosition(),
                                _boundWeaponry->EyeForward());
}
void BombManager::SetInitBomberIsMeViaServer(int32_t bomberViewId, const Vector3& position,
                                             const Vector3& forward) {
    if (HasBomb()) return;  // another request was first
    _carrierViewId = bomberViewId;
    _claimPosition = position;
    _claimForward = forward;
    GiveBombToLocalPlayer();
}

void BombManager::GiveBombToLocalPlayer() {
    if (!IsLocalCarrier() || _boundWeaponry->HasWeapon(WeaponId::Bomb)) return;
    _boundWeaponry->SetWeaponById(WeaponId::Bomb, WeaponSetMode::SetAndTake);
}
void BombManager::RemoveBombFromLocalPlayer() {
    if (!IsLocalCarrier() || !_boundWeaponry->HasWeapon(WeaponId::Bomb)) return;
    _boundWeaponry->TakeWeaponById(WeaponId::Bomb);
}

void BombManager::OnWeaponDropped(Ref<WeaponDropController> drop, const WeaponDropMessage& message) {
    if (message.WeaponId != WeaponId::Bomb) return;
    RemoveBombFromLocalPlayer();
    _carrierViewId = Nobody;
    const auto indicator = ComponentExtensions::GetRequiredComponentInChildren<BombIndicator>(drop);
    indicator->Initialize();
    indicator->SetFlare(_extendedParameters->DetonatedIndicatorFlare());
    indicator->Play(_extendedParameters->IndicatorSignalInterval(),
                    _extendedParameters->IndicatorBrightness(), true);
}
void BombManager::OnWeaponTaken(const WeaponTakeMessage& take, const WeaponDropMessage& message) {
    if (message.WeaponId != WeaponId::Bomb) return;
    if (_carrierViewId != Nobody) throw InvalidOperationError("the bomb was taken from its carrier");
    _carrierViewId = take.TakerViewId;
    GiveBombToLocalPlayer();
}

// --- Carriers who are inactive or gone: the master client drops the bomb for them ---

void BombManager::OnPlayerActivityChanged(const RoomPlayer& player) {
    if (player->IsInactive()) OnPlayerLeft(player);
}
void BombManager::OnPlayerLeft(const RoomPlayer& player) {
    if (RoomService::Client().IsMaster() && IsCarrier(player)) FixInactiveBomber();
}
void BombManager::OnMasterClientSwitched(const RoomPlayer& newMaster) {
    if (newMaster && newMaster->IsLocal() && IsCarrierInactive()) FixInactiveBomber();
}
/// Needed for players who are moved to the empty team: their character disappears without dropping the bomb.
void BombManager::DropAbandonedBomb() {
    constexpr float dropDelay = 2;  // seconds; gives dead players time to drop it themselves
    const auto* const carrier = FindView(_carrierViewId);
    const bool isGone = IsCarried() && (!carrier || PlayerPropertyKeys::IsDead(carrier->View::Owner()));
    _carrierMissingTime = isGone ? _carrierMissingTime + Clock::FrameTime() : 0;
    if (_carrierMissingTime < dropDelay || !RoomService::Client().IsMaster()) return;
    _carrierMissingTime = 0;
    FixInactiveBomber();
}
bool BombManager::IsCarrierInactive() const {
    if (!IsCarried()) return false;
    const auto* const view = FindView(_carrierViewId);
    return !view || !view->Owner() || view->Owner()->IsInactive();
}
void BombManager::FixInactiveBomber() {
    const auto weaponry = GetCarrierWeaponry();
    NetworkView()->CallBuffered(&BombManager::FixInactiveBomberViaServer, _carrierViewId,
                                weaponry ? weaponry->EyePosition() : _claimPosition,
                                weaponry ? weaponry->EyeForward() : _claimForward);
}
void BombManager::FixInactiveBomberViaServer(int32_t bomberViewId, const Vector3& position,
                                             const Vector3& direction) {
    if (bomberViewId != _carrierViewId) return WeaponDropManager::Instance()->SkipDrop();
    RemoveBombFromLocalPlayer();
    WeaponDropMessage message;
    message.WeaponId = WeaponId::Bomb;
    message.Position = position;
    message.Direction = direction;
    WeaponDropManager::Instance()->ApplyLocally(message);  // triggers OnWeaponDropped
}

// --- Checks for planting and defusing ---

/// Accepts senders who have left, and calls from before this client joined: they can no longer be checked.
bool BombManager::CouldBeInTeam(const Realtime::MessageInfo& info, Team team) {
    return info.isFromBeforeJoin || !info.sender || info.sender->IsLocal() ||
           PlayerProps::GetTeam(info.sender) == team;
}

/// Allows for the planter's reach: only the planter has to be in the site, not the bomb.
bool BombManager::IsAtSite(const Vector3& position) const {
    const Vector3 reach = Vector3::One * BombController::PlantReach;
    return std::ranges::any_of(_bombSites, [&](const Ref<BombSite>& site) {
        return Engine::Bounds{site->Bounds().center, site->Bounds().extents + reach}.Contains(position);
    });
}

// --- Planting ---

bool BombManager::IsInBombSite(const Ref<Transform>& transform) const {
    return std::ranges::any_of(_bombSites,
                               [&](const auto& site) { return site->Contains(transform->Position()); });
}
bool BombManager::CheckPlantSite(const Ref<BombController>& bomb) {
    const bool isInside = IsInBombSite(bomb->Owner()->CachedTransform());
    if (_listener) isInside ? _listener->OnPlanting() : _listener->OnPlantOutsideSite();
    return isInside;
}
void BombManager::PlantBomb(const Vector3& position, float yRotation) {
    NetworkView()->CallBuffered(&BombManager::PlantBombViaServer, _carrierViewId, position, yRotation);
}
void BombManager::PlantBombViaServer(int32_t bomberViewId, const Vector3& position, float yRotation,
                                     const Realtime::MessageInfo& info) {
    const bool isNear = Player::PlayerManager::Instance()->CouldBeNear(info, position, MaxPlanterDistance);
    if (!CouldBeInTeam(info, Team::Tr) || !isNear) return Refuse(info);
    if (!IsAtSite(position)) return;
    // A player who was away may not know yet that the master client has dropped their bomb.
    if (bomberViewId != _carrierViewId) return;
    _plantedBomb->Plant(position, yRotation, info.Time(), {this, [this] {
                                                               if (_listener) _listener->OnBombBeep();
                                                           }});
    _planter = RoomService::Client().FindPlayer(CarrierActorNumber());
    _carrierViewId = Nobody;
    _plantTime = info.Time();
    if (_listener) _listener->OnBombPlanted(_planter, float(DetonationTime() - Now()));
}

bool BombManager::IsBombPlanted() const {
    return _plantedBomb && _plantedBomb->IsPlanted();
}
Ref<Transform> BombManager::GetPlantedBombTransform() const {
    if (!IsBombPlanted()) throw InvalidOperationError("no bomb is planted");
    return _plantedBomb->BombTransform();
}
Vector3 BombManager::GetPlantedBombPosition() const {
    return GetPlantedBombTransform()->Position();
}
/// The bomb may be slightly outside its site.
Ref<BombSite> BombManager::GetPlantedSite() const {
    const Vector3 bomb = GetPlantedBombPosition();
    return *std::ranges::min_element(_bombSites, {}, [&](const Ref<BombSite>& site) {
        return site->Contains(bomb) ? -1 : Vector3::Distance(site->Bounds().center, bomb);
    });
}

// --- Defusing ---

bool BombManager::CanDefuse(float distance) const {
    if (!_boundWeaponry) throw InvalidOperationError("a player without a character cannot defuse");
    return IsBombPlanted() && !_isFinished &&
           Vector3::Distance(_boundWeaponry->EyePosition(), GetPlantedBombPosition()) <= distance;
}
void BombManager::StartDefuse(float distance, float duration) {
    if (_isDefuseRequestPending || !CanDefuse(distance) || IsSapperAlive()) return;
    _isDefuseRequestPending = true;
    NetworkView()->CallBuffered(&BombManager::StartDefuseViaServer, _boundWeaponry->NetworkView()->ViewId(),
                                _sapperViewId, duration);
}
void BombManager::StartDefuseViaServer(int32_t sapperViewId, int32_t currentSapperViewId,
                                       float defuseDuration, const Realtime::MessageInfo& info) {
    if (IsFromLocalPlayer(info)) {
        _isDefuseRequestPending = false;
        if (_listener) _listener->OnDefusing();
    }
    if (!IsBombPlanted()) return;  // it has been removed since the request
    const bool isNear =
        Player::PlayerManager::Instance()->CouldBeNear(info, GetPlantedBombPosition(), MaxSapperDistance);
    if (!CouldBeInTeam(info, Team::Ct) || !isNear) return Refuse(info);
    // Too late: another player was first, or the bomb has exploded or been defused.
    if (_isFinished || currentSapperViewId != _sapperViewId || IsSapperAlive()) return;
    // All kits are the same.
    const auto kit = WeaponResources::LoadParameters(WeaponId::DefuseKit).As<DefuseKitParameters>();
    if (defuseDuration != kit->DefuseDuration()) return;
    _sapperViewId = sapperViewId;
    _defuseStartTime = info.Time();
    _sapperDefuseDuration = defuseDuration;
}
void BombManager::BreakDefuse() {
    if (_isDefuseRequestPending || !_boundWeaponry) return;
    _isDefuseRequestPending = true;  // until the call is back, IsLocalSapper still returns true
    NetworkView()->CallBuffered(&BombManager::BreakDefuseViaServer, _boundWeaponry->NetworkView()->ViewId());
}
void BombManager::BreakDefuseViaServer(int32_t sapperViewId, const Realtime::MessageInfo& info) {
    if (IsFromLocalPlayer(info)) _isDefuseRequestPending = false;
    if (sapperViewId == _sapperViewId) _sapperViewId = Nobody;
}

bool BombManager::IsLocalSapper() const {
    return _boundWeaponry && _boundWeaponry->NetworkView()->ViewId() == _sapperViewId;
}
bool BombManager::IsSapperAlive() const {
    const auto* const view = _sapperViewId == Nobody ? nullptr : FindView(_sapperViewId);
    return view && !PlayerPropertyKeys::IsDead(view->Owner());
}
bool BombManager::IsDefuseComplete(double time) const {
    return _sapperViewId != Nobody && time >= DefuseEnd() && DefuseEnd() < DetonationTime();
}
bool BombManager::HasSapperSurvived() const {
    const RoomPlayer sapper = RoomService::Client().FindPlayer(OwnerOfViewId(_sapperViewId));
    return !PlayerPropertyKeys::IsDead(sapper) || PlayerPropertyKeys::DeathTime(sapper) >= DefuseEnd();
}

// --- The end of the round ---

double BombManager::DetonationTime() const {
    return _plantTime + _parameters->DetonationDuration();
}

void BombManager::EachFrame() {
    DropAbandonedBomb();
    if (_doneRequested || _isFinished || !IsBombPlanted()) return;
    const double now = Now();
    if (IsDefuseComplete(now) && HasSapperSurvived()) {
        Done(true, DetonationTime() - DefuseEnd());
    } else if (now >= DetonationTime() && RoomService::Client().IsMaster()) {
        Done(false, 0);  // ignored if sent by other clients
    }
}
void BombManager::Done(bool isDefused, double secondsLeft) {
    _doneRequested = true;
    NetworkView()->CallBuffered(&BombManager::DoneViaServer, isDefused,
                                isDefused ? OwnerOfViewId(_sapperViewId) : 0, float(secondsLeft));
}
void BombManager::DoneViaServer(bool defused, int32_t finalSapperId, float time,
                                const Realtime::MessageInfo& info) {
    if (_isFinished) return;
    // Clients that joined after this call cannot know how long the sapper lived.
    const bool isTrue = defused ? IsDefuseComplete(info.Time()) &&
                                      finalSapperId == OwnerOfViewId(_sapperViewId) &&
                                      (info.isFromBeforeJoin || HasSapperSurvived())
                                : info.senderWasMaster && info.Time() >= DetonationTime();
    if (!isTrue || !IsBombPlanted()) {
        if (IsFromLocalPlayer(info)) _doneRequested = false;  // try again, as it may soon be true
        return Refuse(info);
    }
    _isFinished = true;
    _isDefused = defused;
    if (defused) {
        _plantedBomb->Defuse(!info.isReplayed);
        _defuser = RoomService::Client().FindPlayer(finalSapperId);
        if (_listener) _listener->OnBombDefused(_defuser, time);
        return;
    }
    _plantedBomb->Explode(!info.isReplayed);
    if (_listener) Engine::Guard("OnBombExploded", [&] { _listener->OnBombExploded(_planter); });
    if (_boundWeaponry && !PlayerPropertyKeys::IsDead(_boundWeaponry->RoomPlayer())) HurtLocalPlayer();
}

double BombManager::ExplosionTime() const {
    if (!IsExploded()) throw InvalidOperationError("the bomb has not exploded");
    return DetonationTime();
}
double BombManager::DefusedTime() const {
    if (!_isDefused) throw InvalidOperationError("the bomb has not been defused");
    return DefuseEnd();
}

void BombManager::HurtLocalPlayer() {
    const Vector3 offset = _boundWeaponry->CachedTransform()->Position() - GetPlantedBombPosition();
    if (offset.Length() > _parameters->DamageRadius()) return;
    const float part = offset.Length() / _parameters->DamageRadius();
    const float strength = _parameters->DamageCurve().Evaluate(part);

    Player::Hit::HitMessage hit;
    hit.Bone = Player::BipedMap::Bone::Spine2;
    hit.Damage = int32_t(strength * _parameters->Damage());
    hit.Impulse = strength * _parameters->Impulse();
    hit.ArmorPenetration = 100 * _parameters->ArmorPenetrationCurve().Evaluate(part);
    Player::Hit::HitData data;
    data.WeaponId = WeaponId::Bomb;
    data.Direction = offset.Normalized();
    data.BoneHits = {hit};
    _boundHitController->Hit(data, nullptr);
}

const RemoteCalls& BombManager::GetRemoteCalls() const {
    static const auto& calls = *new RemoteCalls{
        {"SetInitBomberIsMeViaServer", &BombManager::SetInitBomberIsMeViaServer, CallableBy::OwnerOfArgument,
         CallEffect::Lasts},
        {"FixInactiveBomberViaServer", &BombManager::FixInactiveBomberViaServer, CallableBy::Master,
         CallEffect::Lasts},
        {"PlantBombViaServer", &BombManager::PlantBombViaServer, CallableBy::OwnerOfArgument,
         CallEffect::Lasts},
        {"StartDefuseViaServer", &BombManager::StartDefuseViaServer, CallableBy::OwnerOfArgument,
         CallEffect::Lasts},
        {"BreakDefuseViaServer", &BombManager::BreakDefuseViaServer, CallableBy::OwnerOfArgument,
         CallEffect::Lasts},
        {"DoneViaServer", &BombManager::DoneViaServer, CallableBy::Anybody, CallEffect::Lasts},
        {"ClearViaServer", &BombManager::ClearViaServer, CallableBy::Master, CallEffect::Lasts}};
    return calls;
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
