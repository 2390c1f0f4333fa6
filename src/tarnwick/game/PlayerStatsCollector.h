#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/player/hit/HitEventsListener.h"

namespace Vornhelm::Tarnwick::Game {

/// Counts what the local player does in a match, by weapon, and tells the service when the match closes.
/// Public rooms have one; it finds its events by itself.
class PlayerStatsCollector : public Component, public Player::Hit::HitEventsListener {
    REFLECTED(PlayerStatsCollector, Component)
};

}  // namespace Vornhelm::Tarnwick::Game
