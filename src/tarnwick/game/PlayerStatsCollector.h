#pragma once

#include <array>

#include "tarnwick/core/Engine.h"
#include "tarnwick/player/hit/HitEventsListener.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponParameters;
}

namespace Vornhelm::Tarnwick::Game {

/// The local player's statistics in a match, reported to the service when the match ends or the player
/// leaves. Only public rooms have this component. It subscribes to its events itself.
class PlayerStatsCollector : public Component, public Player::Hit::HitEventsListener {
    REFLECTED(PlayerStatsCollector, Component)

  public:
    void OnHitEvent(const Player::Hit::HitRecord& hit) override;

  protected:
    void WhenCreated() override;

  private:
    enum Counter { Shots, Hits, Kills, HeadshotKills, CounterCount };

    void OnMatchStarted();
    void OnKill(const Player::Hit::HitRecord& hit);
    void OnAssist(const Player::Hit::HitRecord& hit);
    void OnKilled(const Player::Hit::HitRecord& hit) { _deaths++; }
    static bool IsGun(const AssetRef<Inventory::WeaponParameters>& weapon);
    /// Ignores weapons that are not guns.
    void Count(const AssetRef<Inventory::WeaponParameters>& weapon, Counter counter);
    void Send();

    int _assists = 0, _deaths = 0;
    OrderedMap<int, std::array<int, CounterCount>> _weapons;
    /// A match that has ended also closes, and both events call Send.
    bool _isSent = false;
};

}  // namespace Vornhelm::Tarnwick::Game
