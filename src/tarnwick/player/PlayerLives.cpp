#include "tarnwick/player/PlayerLives.h"

#include <limits>

namespace Vornhelm::Tarnwick::Player {
namespace {

/// Less than so many seconds lie between two moments. Later, the room's clock may have begun anew.
bool IsWithin(double seconds, double from, double to) {
    return to >= from && to - from < seconds;
}

}  // namespace

void PlayerLives::SetPause(float seconds, std::function<bool()> isFighting) {
    _pause = seconds;
    _isFighting = std::move(isFighting);
}

void PlayerLives::ChangeSides(int32_t player) {
    if (Life* const life = _lives.Find(player)) life->hasChangedSides = true;
}

void PlayerLives::End(int32_t player, double time, bool wasKilled) {
    Life* const life = _lives.Find(player);
    if (!life || life->ended >= 0) return;
    life->ended = time;
    life->wasKilled = wasKilled;
}

bool PlayerLives::MayFollow(int32_t player, const Life& last, double time) {
    constexpr double shortestStay = 10;  // seconds; who changes sides all the time waits like everybody
    if (last.ended < 0) return time < last.isReplacedUntil;
    if (!IsWithin(_pause, last.ended, time)) return true;
    const double* const before = _returns.Find(player);
    if (!last.hasChangedSides || (before && IsWithin(shortestStay, *before, time))) return false;
    _returns.Set(player, time);
    return true;
}

PlayerLives::Beginning PlayerLives::Begin(int32_t player, double time, bool isFromBeforeJoin) {
    constexpr double shortLife = 15;  // seconds; several times as long as a protection
    // The match and a death may both call for a new life, one just before the other.
    constexpr double bothCalls = 1;
    if (isFromBeforeJoin) {
        _lives.Set(player, {.began = time, .isReplacedUntil = std::numeric_limits<double>::max()});
        return Beginning::Allowed;
    }
    if (_isPossible && !_isPossible(player, time)) return Beginning::Refused;
    if (!_isFighting || !_isFighting()) return Beginning::Allowed;
    const Life* const last = _lives.Find(player);
    if (last && !MayFollow(player, *last, time)) return Beginning::Refused;
    const bool isGivenUp =
        last && last->ended >= 0 && !last->wasKilled && IsWithin(shortLife, last->began, last->ended);
    _lives.Set(player, {.began = time, .isReplacedUntil = last ? 0 : time + bothCalls});
    return isGivenUp ? Beginning::Unprotected : Beginning::Allowed;
}

}  // namespace Vornhelm::Tarnwick::Player
