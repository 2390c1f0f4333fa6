#pragma once

#include <optional>

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/player/hit/HitLimits.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Player::Hit {

class HitEventsListener;
struct HitRecord;

/// Turns hits into lost health and armour, and notifies the match. Every client does so independently, from
/// the same hits in the same order, so all get the same result.
class HitManager : public LazySingleton<HitManager> {
    REFLECTED(HitManager, LazySingleton<HitManager>)

  public:
    // --- Set-up ---

    /// Sets whether players can hurt their own team, themselves included. Throws InvalidOperationError if it
    /// was already set in this match.
    void SetFriendlyFire(bool isOn);
    bool FriendlyFire() const { return _friendlyFire.value_or(false); }
    /// From now on, ignores hits that are impossible with their weapon; see HitLimits.
    void EnableHitLimits() { _limits.emplace(); }
    /// Listeners stay until the scene ends. One that throws does not stop the others.
    void AddHitListener(const Ref<HitEventsListener>& listener) { _listeners.Add(listener); }

    // --- Queries ---

    /// Whether the players' teams allow them to hurt each other.
    bool CanHit(const RoomPlayer& a, const RoomPlayer& b) const;

    // --- For calls that have arrived from the server ---

    /// Applies a hit to the victim's health and armour. An accepted hit on a living player is passed to
    /// `onHit`, and then to the listeners unless the victim was protected. `hitTime` is the call's time, in
    /// seconds of server time.
    ///
    /// Returns false if the shooter was dead, or could not have caused this hit. Players who join later
    /// cannot know that, and must not receive the hit.
    bool Hit(const RoomPlayer& shooter, const RoomPlayer& victim, double hitTime, bool isFromBeforeJoin,
             const HitData& hitData, const Action<const HitRecord&>& onHit);
    /// Applies a death without a killer.
    void Suicide(const RoomPlayer& player);

  private:
    template <class Argument>
    void Notify(void (HitEventsListener::*event)(const Argument&), const Argument& argument);

    std::optional<bool> _friendlyFire;
    std::optional<HitLimits> _limits;
    OrderedSet<Ref<HitEventsListener>> _listeners;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
