#include "tarnwick/game/EarnedPoints.h"

#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game {

EarnedPoints::Counter& EarnedPoints::Find(const RoomPlayer& player, const std::string& key) {
    constexpr int few = 5;  // may have been earned before this client saw all
    const std::string name = Format("{0} {1}", player->ActorNumber(), key);
    if (!_counters.Contains(name)) _counters.Set(name, {.earned = few});
    return _counters.At(name);
}

void EarnedPoints::Begin(const RoomPlayers& players) {
    _hasBegun = true;
    for (const RoomPlayer& player : players) {
        for (const char* const key : _keys) {
            Find(player, key).value = Player::PlayerPropertyKeys::Get(player, key, 0);
        }
    }
}

void EarnedPoints::Reset(const RoomPlayers& players) {
    _counters.Clear();
    for (const RoomPlayer& player : players) {
        if (player->IsLocal()) continue;
        for (const char* const key : _keys) player->Properties()->Put(key, 0);
    }
}

void EarnedPoints::Earn(const RoomPlayer& player, const char* key, int amount) {
    if (!player->IsLocal()) Find(player, key).earned += amount;
}

void EarnedPoints::Check(const RoomPlayer& player, const Realtime::Table& changes, const RoomPlayer& writer) {
    if (!_hasBegun) return;
    Realtime::Table corrections;
    for (const char* const key : _keys) {
        if (!changes[key].Is<int32_t>()) continue;
        const int said = changes[key].As<int32_t>();
        Counter& counter = Find(player, key);
        const int before = counter.value;
        const bool isByOther = writer && writer != player;
        if (isByOther && said < before) {
            const int seen = player->IsLocal() ? before : std::min(counter.seen, before);
            counter.value = std::max(said, seen);
        } else if (player->IsLocal()) {
            // The master client may have corrected what was reset after the warm-up.
            if (!isByOther || key == std::string_view(PlayerProps::MvpCountKey)) counter.value = said;
        } else {
            const int64_t most = int64_t(before) + counter.earned;
            if (said > before) counter.earned = int(std::max<int64_t>(most - said, 0));
            counter.value = int(std::min<int64_t>(said, most));
            counter.seen = said > before ? counter.seen + (counter.value - before)
                                         : std::min(counter.seen, counter.value);
        }
        if (counter.value != said) corrections.Set(key, counter.value);
    }
    if (corrections.IsEmpty()) return;
    player->Properties()->Merge(corrections);
    Realtime::Client& client = RoomService::Client();
    // Others can write far more often than this client has anything to say.
    const bool isHeard = player->IsLocal() || client.IsMaster();
    if (isHeard && _corrections.Take(uint64_t(client.ServerTime() * 1000))) {
        client.SetPlayerProperties(player, corrections);
    }
}

}  // namespace Vornhelm::Tarnwick::Game
