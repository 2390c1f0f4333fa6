#pragma once

#include "tarnwick/room/NetworkBehavior.h"
#include "tarnwick/weapons/drop/DropNotifications.h"
#include "tarnwick/weapons/drop/WeaponDropMessages.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponController;
class WeaponDropController;
class WeaponParameters;
class WeaponryController;

/// The weapons that lie on the ground of a match: the same ones under the same numbers on all clients. Every
/// drop and take is a call that all clients get in one order; who joins later replays what followed the last
/// clearing. Modes without drops have no such manager: ask HasInstance first.
class WeaponDropManager : public SceneNetworkBehavior<WeaponDropManager>, public RemoteCallReceiver {
    REFLECTED(WeaponDropManager, SceneNetworkBehavior<WeaponDropManager>)

  public:
    using DropRef = Ref<WeaponDropController>;

    // --- Set-up ---

    /// Ends when the room's manager is there; these weapons can be dropped from then on.
    static Routine PrepareDrops(std::vector<AssetRef<WeaponParameters>> weapons);
    /// Who hears what the local player drops and takes; nobody at first.
    void SetDropSettings(const Ref<DropNotifications>& listener) { _dropSettings = listener; }
    const Ref<DropNotifications>& DropSettings() const { return _dropSettings; }
    /// Which weapons the local player may pick up; all at first.
    std::function<bool(WeaponId)> TakeFilter = [](WeaponId) { return true; };

    // --- The local player. Requests raise InvalidOperationError while none is bound. ---

    void BindPlayer(const Ref<WeaponryController>& weaponry) { _boundWeaponry = weaponry; }
    /// Changes nothing when another one has been bound since.
    void UnbindPlayer(const Ref<WeaponryController>& weaponry) {
        if (_boundWeaponry == weaponry) _boundWeaponry = nullptr;
    }
    /// A drop or take of his is on its way. Until it comes back, he can ask for no other.
    bool RequestPending() const { return _requestPending; }
    void Drop(const Ref<WeaponController>& weapon, const Vector3& direction);
    /// For a weapon that must go at once: another takes its place, or its bearer is dead.
    void DropImmediately(const Ref<WeaponController>& weapon, const Vector3& direction);
    void Take(int dropNumber);

    // --- The master client ---

    /// Takes everything away, for a new round. InvalidOperationError on other clients.
    void ClearAll();

    // --- All clients ---

    /// Puts a weapon on the ground here only, from within a call that all clients get.
    void ApplyLocally(const WeaponDropMessage& message);
    /// By their numbers.
    std::vector<DropRef> ActiveDrops() const { return _drops.Values(); }
    /// Empty when it is gone.
    DropRef GetDrop(int dropNumber) const;

    // --- News ---

    using DroppedHandler = Action<DropRef, const WeaponDropMessage&>;
    using TakenHandler = Action<const WeaponTakeMessage&, const WeaponDropMessage&>;
    void SubscribeDropped(const DroppedHandler& handler) { _dropped.Add(handler); }
    void UnsubscribeDropped(const DroppedHandler& handler) { _dropped.Remove(handler); }
    void SubscribeDropChanged(const TakenHandler& handler) { _taken.Add(handler); }
    void UnsubscribeDropChanged(const TakenHandler& handler) { _taken.Remove(handler); }
    void SubscribeCleared(const Action<>& handler) { _cleared.Add(handler); }
    void UnsubscribeCleared(const Action<>& handler) { _cleared.Remove(handler); }

    const RemoteCalls& GetRemoteCalls() const override;

  private:
    Ref<DropNotifications> _dropSettings;
    Ref<WeaponryController> _boundWeaponry;
    bool _requestPending = false;
    OrderedMap<int, DropRef> _drops;
    Event<DropRef, const WeaponDropMessage&> _dropped;
    Event<const WeaponTakeMessage&, const WeaponDropMessage&> _taken;
    Event<> _cleared;
};

}  // namespace Vornhelm::Tarnwick::Inventory
