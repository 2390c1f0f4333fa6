#include "tarnwick/player/hit/HitManager.h"

#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitEventsListener.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/weapons/WeaponResources.h"

namespace Vornhelm::Tarnwick::Player::Hit {

FIELDS(HitManager)

namespace {

using Main::Inventory::InventoryItemId;
using Main::Inventory::InventoryManager;

struct Loss {
    int32_t damage;  // to the victim's health
    int32_t armor;   // what is left of it
};

/// At each bone that armour protects, it stops a share of all damage so far, not only of that bone's.
Loss ComputeLoss(const HitData& hitData, int32_t armor, bool hasHelmet) {
    constexpr int64_t maxDamage = 1000000000;
    int64_t damage = 0, left = armor;
    for (const HitMessage& hit : hitData.BoneHits) {
        damage = std::min(damage + hit.Damage, maxDamage);
        if (BipedMap::IsLeg(hit.Bone) || (BipedMap::IsHead(hit.Bone) && !hasHelmet)) continue;
        const float stopped = 100 - std::max(hit.ArmorPenetration, 0.0f);  // below 0, the hit would heal
        const int64_t absorbed = ToInt32(float(damage) * stopped / 100);
        damage -= absorbed;
        left -= absorbed;
        if (left < 0) damage -= std::exchange(left, 0);
    }
    // A hit with more than 100 % armour penetration increases the armour, but never above 100.
    return {int32_t(std::min(damage, maxDamage)), int32_t(std::min<int64_t>(left, 100))};
}

/// Applies the hit and returns the damage after armour.
int32_t Hurt(const RoomPlayer& victim, const HitData& hitData, double hitTime) {
    const Loss loss =
        ComputeLoss(hitData, PlayerPropertyKeys::Armor(victim), PlayerPropertyKeys::HasHelmet(victim));
    PlayerPropertyKeys::SetHealth(victim, PlayerPropertyKeys::Health(victim) - loss.damage);
    PlayerPropertyKeys::SetArmor(victim, loss.armor);
    if (PlayerPropertyKeys::IsDead(victim)) PlayerPropertyKeys::SetDeathTime(victim, hitTime);
    return loss.damage;
}

}  // namespace

void HitManager::SetFriendlyFire(bool isOn) {
    if (_friendlyFire) throw InvalidOperationError("friendly fire is already set for this match");
    _friendlyFire = isOn;
}

bool HitManager::CanHit(const RoomPlayer& a, const RoomPlayer& b) const {
    return FriendlyFire() || Game::PlayerProps::GetTeam(a) != Game::PlayerProps::GetTeam(b);
}

bool HitManager::Hit(const RoomPlayer& shooter, const RoomPlayer& victim, double hitTime,
                     bool isFromBeforeJoin, const HitData& hitData, const Action<const HitRecord&>& onHit) {
    if (!shooter || !victim || !onHit)
        throw ArgumentNullError("a hit needs a shooter, a victim and a handler");
    HitRecord record;
    // Load the weapon first: an unknown one throws before anything has changed.
    record.WeaponParameters = Inventory::WeaponResources::LoadParameters(hitData.WeaponId);
    if (hitData.SkinId != InventoryItemId::None && InventoryManager::HasInstance() &&
        InventoryManager::Instance()->IsSkin(hitData.SkinId)) {
        record.Skin = InventoryManager::Instance()->GetSkinDefinition(hitData.SkinId);
    }
    // The bomb has no shooter: each player near it reports their own damage.
    const bool isBomb = hitData.WeaponId == Inventory::WeaponId::Bomb;
    if (isBomb && shooter->ActorNumber() != victim->ActorNumber()) {
        throw ArgumentError("a player cannot hit others with the bomb");
    }
    if (PlayerPropertyKeys::IsDead(victim)) return true;
    // Hits from before this client joined were checked by clients that knew the teams and the living players
    // then.
    if (!isBomb && !isFromBeforeJoin) {
        if (PlayerPropertyKeys::IsDead(shooter) || !CanHit(shooter, victim)) return false;
        if (_limits && !_limits->Allow(shooter->ActorNumber(), victim->ActorNumber(), hitTime, hitData,
                                       *record.WeaponParameters)) {
            return false;
        }
    }

    const bool isProtected = PlayerPropertyKeys::IsUntouchableAt(victim, hitTime);
    if (!isProtected) record.Damage = Hurt(victim, hitData, hitTime);

    record.Shooter = shooter;
    record.Victim = victim;
    record.IsHeadshot = std::ranges::any_of(hitData.BoneHits, &BipedMap::IsHead, &HitMessage::Bone);
    record.ArmorPierced = std::ranges::any_of(hitData.BoneHits, &HitMessage::Penetrated);
    record.Time = hitTime;
    record.HitData = hitData;
    // The match has to be notified of a death, even if the hit cannot be shown.
    RoomService::Client().Guard("showing a hit", [&] { onHit(record); });
    if (!isProtected) Notify(&HitEventsListener::OnHitEvent, record);
    return true;
}

void HitManager::Suicide(const RoomPlayer& player) {
    PlayerPropertyKeys::SetHealth(player, 0);
    PlayerPropertyKeys::SetArmor(player, 0);
    Notify(&HitEventsListener::OnSuicideEvent, player);
}

template <class Argument>
void HitManager::Notify(void (HitEventsListener::*event)(const Argument&), const Argument& argument) {
    for (const auto& listener : _listeners) {
        if (!listener) continue;
        RoomService::Client().Guard("a hit listener", [&] { ((*listener).*event)(argument); });
    }
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
