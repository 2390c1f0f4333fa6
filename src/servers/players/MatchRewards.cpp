#include "servers/players/MatchRewards.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "engine/runtime/RateLimit.h"
#include "engine/runtime/Text.h"
#include "servers/players/Prune.h"

namespace Servers {

using Engine::SteadyTime;

namespace {

/// The shortest time that a match stays in memory after the player has left it, in ms.
constexpr std::uint64_t MatchMemory = 3'600'000;

/// In ms since 1970.
std::int64_t WallTime() {
    return std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
}

}  // namespace

// --- The latest match ---

void MatchRewards::Enter(AccountId player, const std::string& room) {
    Prune(_matches, _pruneSize, [now = SteadyTime()](const Match& match) {
        return match.room.empty() || (match.left && now - *match.left > MatchMemory);
    });
    Match& match = MatchOf(player);
    match.left.reset();  // the player may have come back
    if (room == match.room) return;
    match = {.room = room,
             .entered = SteadyTime(),
             .left = {},
             .wasThere = _isInRoom(room, player),
             .open = {},
             .nextRewards = match.nextRewards};
    Engine::Guard("storing a player's match", [&] { Keep(player, match); });
}

void MatchRewards::Leave(AccountId player) {
    const auto match = _matches.find(player);
    if (match == _matches.end() || match->second.left) return;
    match->second.left = SteadyTime();
    Engine::Guard("storing a player's match", [&] { Keep(player, match->second); });
}

int MatchRewards::SecondsInMatch(AccountId player) const {
    const auto match = _matches.find(player);
    if (match == _matches.end()) return 0;
    return int((match->second.left.value_or(SteadyTime()) - match->second.entered) / 1000);
}

// --- What players can still claim ---

MatchRewards::OpenRewards& MatchRewards::Of(AccountId player) {
    Match& match = MatchOf(player);
    // Allow one match ahead of time: the player may have left another one before its end, and claimed its
    // statistics.
    const std::uint64_t latest = SteadyTime() + std::uint64_t(minMatchTime.count());
    if (match.isRewarded || match.room.empty() || latest < match.nextRewards) return match.open;
    match.wasThere = match.wasThere || _isInRoom(match.room, player);
    if (!match.wasThere) return match.open;
    match.isRewarded = true;
    // Count from when the player joined this match, not from the claim: the next match may end soon after
    // they join it, or have begun already if a lost connection has delayed this claim.
    match.nextRewards = std::max(match.nextRewards, match.entered) + std::uint64_t(minMatchTime.count());
    return match.open = {.statistics = 1, .experience = 1, .drops = 2};
}

void MatchRewards::Give(AccountId player, const std::function<void(OpenRewards&)>& give) {
    Match& match = _matches.at(player);
    const OpenRewards before = match.open;
    try {
        Transaction change(_store);
        give(match.open);
        Keep(player, match);
        change.Commit();
    } catch (...) {
        match.open = before;
        throw;
    }
}

// --- The store ---

MatchRewards::Match& MatchRewards::MatchOf(AccountId player) {
    const auto known = _matches.find(player);
    if (known != _matches.end()) return known->second;
    Match match;
    if (const auto kept = _store.Matches().Find(player)) {
        const std::uint64_t now = SteadyTime();
        const std::int64_t longest = 2 * std::int64_t(minMatchTime.count());
        const std::int64_t pause = std::clamp<std::int64_t>(kept->nextRewards - WallTime(), 0, longest);
        match = {
            .room = kept->room,
            .entered = now - std::min(now, std::uint64_t(kept->seconds) * 1000),
            .left = now,
            .wasThere = true,
            .isRewarded = kept->isRewarded,
            .open = {.statistics = kept->statistics, .experience = kept->experience, .drops = kept->drops},
            .nextRewards = now + std::uint64_t(pause)};
        const Engine::Json given = Engine::Json::Parse(kept->given);
        for (const auto& [number, drop] : given.AsMap()) {
            match.open.given[Engine::TryParse<int>(number).value_or(0)] = drop.AsMap();
        }
    }
    return _matches[player] = std::move(match);
}

void MatchRewards::Keep(AccountId player, const Match& match) {
    if (!match.wasThere) return;
    Engine::JsonMap given;
    for (const auto& [number, drop] : match.open.given) given.Set(std::to_string(number), drop);
    const std::int64_t pause = std::int64_t(match.nextRewards) - std::int64_t(SteadyTime());
    _store.Matches().Set(player, {.room = match.room,
                                  .seconds = SecondsInMatch(player),
                                  .isRewarded = match.isRewarded,
                                  .statistics = match.open.statistics,
                                  .experience = match.open.experience,
                                  .drops = match.open.drops,
                                  .given = Engine::Json(given).Write(),
                                  .nextRewards = WallTime() + pause});
}

}  // namespace Servers
