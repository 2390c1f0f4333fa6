#pragma once

#include "tarnwick/room/NetworkBehavior.h"
#include "tarnwick/weapons/drop/DropNotifications.h"
#include "tarnwick/weapons/drop/WeaponDropMessages.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponController;
class WeaponDropController;
class WeaponDropPool;
class WeaponParameters;
class WeaponryController;

/// The weapons on the ground during a match. Each has a number, which is the same on all clients. Every drop
/// and pickup is a call that all clients receive in the same order; players who join later replay the calls
/// since the last clearing. Modes without drops have no such manager: check HasInstance first.
class WeaponDropManager : public SceneNetworkBehavior<WeaponDropManager>, public RemoteCallReceiver {
    REFLECTED(WeaponDropManager, SceneNetworkBehavior<WeaponDropManager>)

  public:
    using DropRef = Ref<WeaponDropController>;
    /// The maximum number of weapons on the ground per player, so that a modified client cannot flood the
    /// level with them. Further drops vanish, except the bomb.
    static constexpr int MaxDropsPerPlayer = 20;

    WeaponDropManager();
    ~WeaponDropManager() override;

    // --- Set-up ---

    /// Waits until the room has its manager. From then on, these weapons can be dropped.
    static Routine PrepareDrops(std::vector<AssetRef<WeaponParameters>> weapons);
    /// Creates objects until `count` are free, for a weapon that everybody has. Does nothing if the weapon
    /// cannot be dropped.
    void Reserve(WeaponId id, int count);
    /// The listener for the local player's drops and pickups; initially none.
    void SetDropSettings(const Ref<DropNotifications>& listener) { _dropSettings = listener; }
    const Ref<DropNotifications>& DropSettings() const { return _dropSettings; }
    /// Which weapons the local player may pick up; initially all.
    std::function<bool(WeaponId)> TakeFilter = [](WeaponId) { return true; };

    // --- The local player. Requests throw InvalidOperationError if none is bound. ---

    void BindPlayer(const Ref<WeaponryController>& weaponry) { _boundWeaponry = weaponry; }
    /// Does nothing if another weaponry has been bound since.
    void UnbindPlayer(const Ref<WeaponryController>& weaponry) {
        if (_boundWeaponry == weaponry) _boundWeaponry = nullptr;
    }
    /// Whether a call of Drop or Take is pending. Until it comes back, further ones do nothing.
    bool RequestPending() const { return _requestPending; }
    void Drop(const Ref<WeaponController>& weapon, const Vector3& direction);
    /// For weapons that must be dropped at once, because another one replaces them or the player is dead.
    void DropImmediately(const Ref<WeaponController>& weapon, const Vector3& direction);
    void Take(int dropNumber);

    // --- The master client ---

    /// Removes all weapons for a new round. Throws InvalidOperationError on other clients.
    void ClearAll();

    // --- All clients ---

    /// Puts a weapon on the ground on this client only. Use it within a remote call that all clients receive.
    void ApplyLocally(const WeaponDropMessage& message);
    /// Uses up the number of a drop that does not take place. This way, the following drops have the same
    /// numbers on all clients even if they disagree about this one.
    void SkipDrop() { _dropCounter++; }
    /// Ordered by number.
    std::vector<DropRef> ActiveDrops() const { return _drops.Values(); }
    /// Returns null if it is gone.
    DropRef GetDrop(int dropNumber) const;

    // --- Events ---

    using DroppedHandler = Action<DropRef, const WeaponDropMessage&>;
    using TakenHandler = Action<const WeaponTakeMessage&, const WeaponDropMessage&>;
    void SubscribeDropped(const DroppedHandler& handler) { _dropped.Add(handler); }
    void UnsubscribeDropped(const DroppedHandler& handler) { _dropped.Remove(handler); }
    void SubscribeDropChanged(const TakenHandler& handler) { _taken.Add(handler); }
    void UnsubscribeDropChanged(const TakenHandler& handler) { _taken.Remove(handler); }
    void SubscribeCleared(const Action<>& handler) { _cleared.Add(handler); }
    void UnsubscribeCleared(const Action<>& handler) { _cleared.Remove(handler); }

    const RemoteCalls& GetRemoteCalls() const override;
    void OnReturnToPool() override;

  protected:
    void PostInitialize(const Realtime::List& data) override;
    void WhenDestroyed() override;

  private:
    void DropViaServer(const Bytes& bytes, const Realtime::MessageInfo& info);
    void DropImmediatelyViaServer(const Bytes& bytes, const Realtime::MessageInfo& info);
    void TakeViaServer(const Bytes& bytes, const Realtime::MessageInfo& info);
    void ClearViaServer(int32_t generation) { ClearLocal(generation); }

    /// Throws InvalidOperationError if the match has no drops, or no player is bound.
    void CheckReady() const;
    /// Returns 0 if no player is bound.
    int32_t BoundViewId() const;
    WeaponDropMessage BuildDropMessage(const Ref<WeaponController>& weapon, const Vector3& direction) const;
    /// Whether a drop that a player has sent is allowed.
    bool IsValid(const WeaponDropMessage& message, int32_t dropper) const;
    void ApplyDrop(const WeaponDropMessage& message, int32_t dropper);
    void GiveToBoundPlayer(const WeaponDropMessage& message);
    void ClearLocal(int32_t generation);
    void OnModelLodChanged();

    std::unique_ptr<WeaponDropPool> _pool;
    int32_t _generation = 0;  // counts the clearings
    int32_t _dropCounter = 0;
    Ref<DropNotifications> _dropSettings;
    Ref<WeaponryController> _boundWeaponry;
    bool _requestPending = false;
    OrderedMap<int, DropRef> _drops;
    Event<DropRef, const WeaponDropMessage&> _dropped;
    Event<const WeaponTakeMessage&, const WeaponDropMessage&> _taken;
    Event<> _cleared;
};

}  // namespace Vornhelm::Tarnwick::Inventory
