#include "tarnwick/game/ui/radar/RadarManager.h"

#include "engine/scene/Clock.h"
#include "tarnwick/occlusion/OcclusionControl.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"
#include "tarnwick/weapons/drop/WeaponOcclusionController.h"

namespace Vornhelm::Tarnwick::Game::Radar {

FIELDS(RadarManager)

using Inventory::WeaponDropManager;
using Occlusion::Dynamic::ObjectOccludee;
using Occlusion::Dynamic::OcclusionControl;
using Player::PlayerManager;
using Player::PlayerPropertyKeys;

const RemoteCalls& RadarManager::GetRemoteCalls() const {
    static const auto& calls = *new RemoteCalls{
        {"EnemySpottedViaServer", &RadarManager::EnemySpottedViaServer, CallableBy::Anybody},
        {"EnemyLostViaServer", &RadarManager::EnemyLostViaServer, CallableBy::Anybody},
        {"WeaponSpottedViaServer", &RadarManager::WeaponSpottedViaServer, CallableBy::Anybody},
        {"WeaponLostViaServer", &RadarManager::WeaponLostViaServer, CallableBy::Anybody}};
    return calls;
}

// --- Set-up and end ---

void RadarManager::WhenCreated() {
    SceneNetworkBehavior::WhenCreated();
    OcclusionControl::Instance()->AddListener(Ref<Occlusion::Dynamic::IOcclusionListener>(this));
    Player::Hit::HitManager::Instance()->AddHitListener(Ref<Player::Hit::HitEventsListener>(this));
    PlayerManager::Instance()->AddPlayerListener(Ref<Player::PlayerEventsListener>(this));
    RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(this));
}
void RadarManager::WhenDestroyed() {
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
    SceneNetworkBehavior::WhenDestroyed();
}

void RadarManager::PostInitialize(const Realtime::List& data) {
    SceneNetworkBehavior::PostInitialize(data);
    if (!WeaponDropManager::HasInstance()) return;
    const auto drops = WeaponDropManager::Instance();
    drops->SubscribeDropChanged({this, &RadarManager::OnWeaponPickedUp});
    drops->SubscribeDropped({this, &RadarManager::OnWeaponDropped});
    drops->SubscribeCleared({this, &RadarManager::OnDropsCleared});
}
void RadarManager::OnReturnToPool() {
    SceneNetworkBehavior::OnReturnToPool();
    if (WeaponDropManager::HasInstance()) {
        const auto drops = WeaponDropManager::Instance();
        drops->UnsubscribeDropChanged({this, &RadarManager::OnWeaponPickedUp});
        drops->UnsubscribeDropped({this, &RadarManager::OnWeaponDropped});
        drops->UnsubscribeCleared({this, &RadarManager::OnDropsCleared});
    }
    _spotsBySender.Clear();
    _dropSpotsBySender.Clear();
    for (RadarPlayerMarks* marks : {&_deathMarks, &_lastSeenMarks, &_spottedMarks}) marks->Clear();
}

void RadarManager::BindPlayer(const PlayerRef& player) {
    _player = player;
    _lastSeenMarks.Clear();
    _spottedMarks.Clear();
    _dropSpotsBySender.Clear();
    if (!player || !player->IsLocal()) return;
    // Enemies who are already visible will not be reported as coming into view. But the camera may have seen
    // them from somewhere else: after a death, it stays with the killer. So test them again.
    for (const RoomPlayer& other : RoomService::Players()) {
        const PlayerRef body = PlayerManager::Instance()->FindPlayer(other->ActorNumber());
        if (!body || !body->OcclusionController()->IsVisible()) continue;
        OcclusionControl::Instance()->Test(body->OcclusionController());
        if (body->OcclusionController()->IsVisible()) Report(body->OcclusionController(), true);
    }
}

// --- Reports from this client ---

void RadarManager::OnOcclusionBecameVisible(const Ref<ObjectOccludee>& occludee) {
    Report(occludee, true);
}
void RadarManager::OnOcclusionBecameInvisible(const Ref<ObjectOccludee>& occludee) {
    Report(occludee, false);
}

void RadarManager::Report(const Ref<ObjectOccludee>& occludee, bool isSeen) {
    // Players who are watching somebody else report nothing.
    if (!_player || !_player->IsLocal() || NetworkView()->ViewId() == 0) return;
    if (const auto body = occludee.As<Player::Occlusion::PlayerOcclusionController>()) {
        const PlayerRef& player = body->Player();
        if (player->Team() == _player->Team() || !player->RoomPlayer()) return;
        const int32_t number = player->RoomPlayer()->ActorNumber();
        if (isSeen)
            NetworkView()->Call(&RadarManager::EnemySpottedViaServer, number);
        else
            NetworkView()->Call(&RadarManager::EnemyLostViaServer, number);
    } else if (const auto weapon = occludee.As<Inventory::WeaponOcclusionController>()) {
        const DropRef& drop = weapon->DropController();
        if (!_weaponDrawers.Contains(drop->WeaponId())) return;
        if (isSeen)
            NetworkView()->Call(&RadarManager::WeaponSpottedViaServer, drop->DropId(),
                                std::uint8_t(drop->WeaponId()), drop->CachedTransform()->Position());
        else
            NetworkView()->Call(&RadarManager::WeaponLostViaServer, drop->DropId());
    }
}

// --- Reports from all clients ---

void RadarManager::EnemySpottedViaServer(int32_t player, const Realtime::MessageInfo& info) {
    // If the sender was shot while the report was in transit, nobody would withdraw it.
    if (PlayerPropertyKeys::IsDead(info.sender) || !PlayerManager::Instance()->ContainsPlayer(player)) return;
    _spotsBySender.GetOrAdd(info.sender).Add(RoomService::Client().FindPlayer(player));
}
void RadarManager::EnemyLostViaServer(int32_t player, const Realtime::MessageInfo& info) {
    auto* const seen = _spotsBySender.Find(info.sender);
    if (seen) seen->Remove(RoomService::Client().FindPlayer(player));
}
void RadarManager::WeaponSpottedViaServer(int32_t drop, std::uint8_t, const Vector3&,
                                          const Realtime::MessageInfo& info) {
    if (info.sender && _trackedDrops.Contains(drop)) _dropSpotsBySender.GetOrAdd(info.sender).Add(drop);
}
void RadarManager::WeaponLostViaServer(int32_t drop, const Realtime::MessageInfo& info) {
    if (auto* const seen = _dropSpotsBySender.Find(info.sender)) seen->Remove(drop);
}

// --- State of a frame ---

void RadarManager::AddMark(RadarPlayerMarks& marks, const RoomPlayer& player, double time) {
    const PlayerRef body = PlayerManager::Instance()->FindPlayer(player->ActorNumber());
    if (body) marks.Set(player, {PlayerProps::GetTeam(player), time, body->CachedTransform()->Position()});
}

Game::Team RadarManager::OwnTeam() const {
    return _player ? _player->Team() : PlayerProps::GetTeam(RoomService::Client().LocalPlayer());
}
bool RadarManager::IsTrusted(const RoomPlayer& sender) const {
    return PlayerProps::GetTeam(sender) == OwnTeam() && !sender->IsInactive();
}
bool RadarManager::IsVisibleTeammate(const RoomPlayer& player) const {
    return PlayerProps::GetTeam(player) == OwnTeam() && !PlayerPropertyKeys::IsDead(player) &&
           player->ActorNumber() != _player->PlayerId();
}

RoomPlayers RadarManager::UpdateSpotted() {
    OrderedSet<RoomPlayer> spotted;
    for (const auto& [sender, seen] : _spotsBySender) {
        if (!IsTrusted(sender)) continue;
        for (const RoomPlayer& player : seen) spotted.Add(player);
    }
    for (const auto& [player, mark] : _spottedMarks) {
        if (spotted.Contains(player)) {
            _lastSeenMarks.Remove(player);
        } else {
            _lastSeenMarks.Set(player, mark);
        }
    }
    _spottedMarks.Clear();
    for (const RoomPlayer& player : spotted) AddMark(_spottedMarks, player, Clock::Time());
    return spotted.Values();
}

std::vector<RadarWeaponMark> RadarManager::CollectWeapons() const {
    std::vector<RadarWeaponMark> weapons;
    for (const auto& [number, drop] : _trackedDrops) {
        const bool isSpotted = std::ranges::any_of(_dropSpotsBySender, [&](const auto& sender) {
            return IsTrusted(sender.first) && sender.second.Contains(number);
        });
        weapons.push_back({drop->WeaponId(), drop->CachedTransform()->Position(), isSpotted});
    }
    return weapons;
}

RadarState RadarManager::GetState(float timeout) {
    const auto expire = [timeout](RadarPlayerMarks& marks, double now) {
        for (const RoomPlayer& player : marks.Keys()) {
            if (now - marks.At(player).Time > timeout) marks.Remove(player);
        }
    };
    RadarState state;
    for (const RoomPlayer& player : RoomService::Players()) {
        if (IsVisibleTeammate(player)) state.Teammates.push_back(player);
    }
    state.Spotted = UpdateSpotted();
    expire(_deathMarks, RoomService::Client().ServerTime());
    expire(_lastSeenMarks, Clock::Time());
    state.Dead = _deathMarks;
    state.LastSeen = _lastSeenMarks;
    state.Weapons = CollectWeapons();
    return state;
}

// --- Players who die or leave ---

void RadarManager::ForgetSpots(const RoomPlayer& player) {
    _spotsBySender.Remove(player);
    for (auto& [sender, seen] : _spotsBySender) seen.Remove(player);
}
void RadarManager::Forget(const RoomPlayer& player) {
    ForgetSpots(player);
    _dropSpotsBySender.Remove(player);
    _spottedMarks.Remove(player);
    _lastSeenMarks.Remove(player);
}

void RadarManager::OnHitEvent(const Player::Hit::HitRecord& record) {
    const RoomPlayer& victim = record.Victim;
    if (!PlayerPropertyKeys::IsDead(victim)) return;
    if (!victim->IsLocal()) AddMark(_deathMarks, victim, record.Time);
    Forget(victim);
}
void RadarManager::OnPlayerDestroyed(const PlayerRef& player) {
    if (player->RoomPlayer()) Forget(player->RoomPlayer());
}
void RadarManager::OnPlayerLeft(const RoomPlayer& player) {
    Forget(player);
    _deathMarks.Remove(player);
}

// --- Weapons on the ground ---

void RadarManager::RegisterWeaponDrawer(const std::shared_ptr<IRadarWeaponDrawer>& drawer) {
    _weaponDrawers.Add(drawer->WeaponId(), drawer);
    // Late joiners receive dropped weapons before their mode registers its drawer.
    if (!WeaponDropManager::HasInstance()) return;
    for (const DropRef& drop : WeaponDropManager::Instance()->ActiveDrops()) {
        OnWeaponDropped(drop, drop->Message());
    }
}
void RadarManager::OnWeaponDropped(DropRef drop, const Inventory::WeaponDropMessage& message) {
    if (_weaponDrawers.Contains(message.WeaponId)) _trackedDrops.Set(drop->DropId(), drop);
}
void RadarManager::OnWeaponPickedUp(const Inventory::WeaponTakeMessage& take,
                                    const Inventory::WeaponDropMessage&) {
    _trackedDrops.Remove(take.DropNumber);
    for (auto& [sender, seen] : _dropSpotsBySender) seen.Remove(take.DropNumber);
}
void RadarManager::OnDropsCleared() {
    _trackedDrops.Clear();
    _dropSpotsBySender.Clear();  // the next round reuses their numbers
}

}  // namespace Vornhelm::Tarnwick::Game::Radar
