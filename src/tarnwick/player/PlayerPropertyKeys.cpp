#include "tarnwick/player/PlayerPropertyKeys.h"

#include <algorithm>

#include "tarnwick/core/Log.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Player {
namespace {

using Keys = PlayerPropertyKeys;
const bool areUnsent = RoomService::AddUnsentKeys(
    {Keys::HealthKey, Keys::ArmorKey, Keys::HelmetKey, Keys::UntouchableKey, Keys::UntouchableStartKey,
     Keys::UntouchableDurationKey, Keys::DeathTimeKey, Keys::DeadKey});

void Announce(const RoomPlayer& player, const char* key, const Realtime::Value& value) {
    RoomCallbackDispatch::Dispatch(RoomCallbackKind::PlayerPropertiesChanged,
                                   {player, Realtime::MakeTable({{key, value}})});
}

}  // namespace

void PlayerPropertyKeys::SetHealth(const RoomPlayer& player, int32_t health) {
    const bool wasDead = IsDead(player);
    const int32_t before = Health(player);
    player->Properties()->Put(HealthKey, std::max(health, 0));
    if (Health(player) != before) Announce(player, HealthKey, Health(player));
    if (IsDead(player) != wasDead) Announce(player, DeadKey, IsDead(player));
}
void PlayerPropertyKeys::SetDeathTime(const RoomPlayer& player, double time) {
    player->Properties()->Put(DeathTimeKey, time);
}

void PlayerPropertyKeys::SetArmor(const RoomPlayer& player, int32_t armor) {
    if (armor > MaxArmor) {
        Log::Of<PlayerPropertyKeys>().Error(Format("a player cannot have {0} armour", armor));
    }
    player->Properties()->Put(ArmorKey, std::clamp(armor, 0, MaxArmor));
}
void PlayerPropertyKeys::SetHelmet(const RoomPlayer& player, bool hasHelmet) {
    player->Properties()->Put(HelmetKey, hasHelmet);
}

bool PlayerPropertyKeys::IsUntouchableAt(const RoomPlayer& player, double time) {
    return Get(player, UntouchableKey, false) &&
           time - UntouchableStart(player) < UntouchableDuration(player);
}
void PlayerPropertyKeys::SetUntouchable(const RoomPlayer& player, bool isUntouchable) {
    player->Properties()->Put(UntouchableKey, isUntouchable);
}
void PlayerPropertyKeys::SetUntouchableStart(const RoomPlayer& player, double time) {
    player->Properties()->Put(UntouchableStartKey, time);
}
void PlayerPropertyKeys::SetUntouchableDuration(const RoomPlayer& player, double seconds) {
    player->Properties()->Put(UntouchableDurationKey, seconds);
}

void PlayerPropertyKeys::ClearProperties(const RoomPlayer& player) {
    Realtime::Table removals;
    for (const auto& [key, value] : *player->Properties()) removals.Set(key, nullptr);
    RoomService::Client().SetPlayerProperties(player, removals);
}

}  // namespace Vornhelm::Tarnwick::Player
