#pragma once

#include <array>

#include "tarnwick/core/Engine.h"
#include "tarnwick/player/hit/HitEventsListener.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponParameters;
}

namespace Vornhelm::Tarnwick::Game {

/// Counts what the local player does in a match, by weapon, and tells the service when it ends or he leaves.
/// Public rooms have one; it finds its events by itself.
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
    /// Does nothing for what is no gun.
    void Count(const AssetRef<Inventory::WeaponParameters>& weapon, Counter counter);
    void Send();

    int _assists = 0, _deaths = 0;
    OrderedMap<int, std::array<int, CounterCount>> _weapons;
    /// After its end the match closes, also twice: when nobody is found for the next one, he leaves this one.
    bool _isSent = false;
};

}  // namespace Vornhelm::Tarnwick::Game
