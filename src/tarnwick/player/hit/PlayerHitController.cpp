#include "tarnwick/player/hit/PlayerHitController.h"

#include "engine/runtime/Journal.h"
#include "tarnwick/core/Constants.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/effects/CharacterImpactsEmitter.h"
#include "tarnwick/occlusion/OcclusionControl.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/player/hit/PlayerHitHandler.h"
#include "tarnwick/player/hit/PlayerHitbox.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/player/ragdoll/RagdollManager.h"

namespace Vornhelm::Tarnwick::Player::Hit {

FIELDS(PlayerHitController, _config)

const RemoteCalls& PlayerHitController::GetRemoteCalls() const {
    static const RemoteCalls& calls = *new RemoteCalls{
        {"HitViaServer", &PlayerHitController::HitViaServer, CallableBy::Anybody, CallEffect::Lasts}};
    return calls;
}

// --- Set-up ---

void PlayerHitController::OnReset() {
    Controller::OnReset();
    _player = ComponentExtensions::GetRequiredComponent<PlayerController>(GetObject());
    _occlusion = ComponentExtensions::GetRequiredComponent<Occlusion::PlayerOcclusionController>(GetObject());
    _handlers = GetComponents<PlayerHitHandler>();

    const auto trigger = SceneObject::Create(TriggerTags::PlayerTrigger, GetTransform());
    trigger->SetLayer(GameLayers::Hitbox);
    trigger->SetTag(TriggerTags::PlayerTrigger);
    _triggerCollider = trigger->AddComponent<CapsuleCollider>();
    _config->trigger.ApplyTo(*_triggerCollider);
    _triggerCollider->SetTrigger(true);
}

void PlayerHitController::PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::PrepareCharacterBipedMap(map);
    _hitboxes.Clear();
    for (const auto& shape : _config->hitboxes) {
        const auto hitbox = map->GetBone(shape.bone)->GetObject()->AddComponent<PlayerHitbox>();
        hitbox->SetHitController(this);
        hitbox->Initialize(shape, _config->layer);
        _hitboxes.Set(shape.bone, hitbox);
    }
}

void PlayerHitController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    _lastShooter = nullptr;
}

// --- For shots ---

void PlayerHitController::EnableBoneHit() {
    _isForcedVisible = !_occlusion->IsVisible();
    if (_isForcedVisible) _occlusion->SetVisible(true);
    _triggerCollider->SetEnabled(false);
    for (const auto& [bone, hitbox] : _hitboxes) hitbox->EnableCollider();
}

void PlayerHitController::DisableBoneHit() {
    if (std::exchange(_isForcedVisible, false)) _occlusion->SetVisible(false);
    _triggerCollider->SetEnabled(true);
    for (const auto& [bone, hitbox] : _hitboxes) hitbox->DisableCollider();
}

void PlayerHitController::Hit(const HitData& hitData, const Ref<PlayerHitController>& shooter) {
    const bool isBomb = hitData.WeaponId == Inventory::WeaponId::Bomb;
    const bool canHit =
        isBomb || !shooter || HitManager::Instance()->CanHit(RoomPlayer(), shooter->RoomPlayer());
    if (shooter) shooter->NotifyHitGiven(_player, canHit);
    if (!canHit) return;  // the other clients would ignore the hit
    NetworkView()->CallBuffered(&PlayerHitController::HitViaServer, WriteMessage(hitData));
}

void PlayerHitController::NotifyHitGiven(const Ref<PlayerController>& victim, bool canHit) {
    _hitGiven.Raise(victim);
    if (!canHit) return;
    for (const auto& handler : _handlers) handler->OnHitGiven();
}

// --- On all clients ---

void PlayerHitController::HitViaServer(const Bytes& bytes, const Realtime::MessageInfo& info) {
    const auto hitData = ReadMessage<HitData>(bytes);
    if (hitData.BoneHits.empty()) throw ArgumentError("a hit has no bones");
    // A hit still counts if the shooter has left since.
    _lastShooter = info.sender;
    if (!_lastShooter) _lastShooter = std::make_shared<Realtime::Player>(info.senderActorNumber, false);
    const Tarnwick::RoomPlayer victim = _player->RoomPlayer();
    const bool counts =
        HitManager::Instance()->Hit(_lastShooter, victim, info.Time(), info.isFromBeforeJoin, hitData,
                                    {this, [&](const HitRecord& record) {
                                         if (!info.isReplayed || victim->IsLocal()) {
                                             OnHitApplied(record);
                                         } else if (PlayerPropertyKeys::IsDead(victim)) {
                                             // Players who join or rejoin would otherwise see and hear all
                                             // hits at once.
                                             _player->SetCharacterVisible(false);
                                         }
                                     }});
    if (!counts) Refuse(info);
}

void PlayerHitController::OnHitApplied(const HitRecord& record) {
    std::exception_ptr failure;
    try {
        ShowImpact(record);
        OnHitEvent(record);
    } catch (...) {
        failure = std::current_exception();  // a victim must die even if the hit cannot be shown
    }
    if (PlayerPropertyKeys::IsDead(record.Victim)) HandleDeath(record);
    if (failure) std::rethrow_exception(failure);
}

void PlayerHitController::ShowImpact(const HitRecord& record) const {
    const Vector3 point = record.HitData.FirstHit().Point;
    if (point == Vector3::Zero) return;
    const auto occlusion = Tarnwick::Occlusion::Dynamic::OcclusionControl::Instance();
    const bool isDead = PlayerPropertyKeys::IsDead(record.Victim);
    if (IsFps() ? !isDead : !occlusion->IsPointVisible(point)) return;
    Effects::CharacterImpactsEmitter::Instance()->Emit(point, record.HitData.Direction,
                                                       record.Shooter->IsLocal());
}

void PlayerHitController::OnHitEvent(const HitRecord& record) {
    for (const auto& handler : _handlers) handler->OnPlayerHit(record);
    _hitReceived.Raise(record.HitData);
}

void PlayerHitController::HandleDeath(const HitRecord& record) {
    // If this fails, there is no body to see, but the dead player is still removed.
    Guard("the fall of a dead player", [&] {
        if (!_occlusion->IsVisible()) _occlusion->SetVisible(true);
        _player->ReleaseCameras();
        CreateRagdoll(record.HitData);
    });
    _player->SetCharacterVisible(false);
    if (record.Victim->IsLocal()) _player->DropWeaponsAndDestroy(record.HitData.Direction);
}

void PlayerHitController::CreateRagdoll(const HitData& hitData) {
    const RagdollRequest request(_player->PlayerId(), _player->Name(), _player->BipedMap(),
                                 _player->MovementController()->GetVelocity());
    RagdollManager::Instance()->Simulate(request, hitData);
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
