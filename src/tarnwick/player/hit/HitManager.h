#pragma once

#include <optional>

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/player/hit/HitLimits.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Player::Hit {

class HitEventsListener;
struct HitRecord;

/// Turns hits into lost health and armour, and tells the match. Every client does it by itself, with the same
/// hits in the same order, and so all come to the same.
class HitManager : public LazySingleton<HitManager> {
    REFLECTED(HitManager, LazySingleton<HitManager>)

  public:
    // --- Set-up ---

    /// Whether players can hurt their own side, themselves included. Once in a match: InvalidOperationError
    /// after that.
    void SetFriendlyFire(bool isOn);
    bool FriendlyFire() const { return _friendlyFire.value_or(false); }
    /// In matches hits count only when the weapon that they name can do so much; see HitLimits.
    void LimitHits() { _limits.emplace(); }
    /// Until the scene ends. A listener that raises keeps the others from nothing.
    void AddHitListener(const Ref<HitEventsListener>& listener) { _listeners.Add(listener); }

    // --- What others ask ---

    /// Whether one can hurt the other, by their teams.
    bool CanHit(const RoomPlayer& a, const RoomPlayer& b) const;

    // --- For calls that have come from the server ---

    /// Reckons what a hit takes from the victim. One that leaves a trace is handed to `onHit`, and then to
    /// the listeners unless the victim was protected. The time is the call's, in seconds of the server's
    /// time.
    ///
    /// False when the shooter was dead, could not hurt him, or not like this. Who joins later cannot know
    /// that, and must not be told of the hit.
    bool Hit(const RoomPlayer& shooter, const RoomPlayer& victim, double hitTime, bool isFromBeforeJoin,
             const HitData& hitData, const Action<const HitRecord&>& onHit);
    /// A death without a killer.
    void Suicide(const RoomPlayer& player);

  private:
    template <class Argument>
    void Notify(void (HitEventsListener::*event)(const Argument&), const Argument& argument);

    std::optional<bool> _friendlyFire;
    std::optional<HitLimits> _limits;
    OrderedSet<Ref<HitEventsListener>> _listeners;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
