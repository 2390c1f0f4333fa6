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

/// The weapons that lie on the ground of a match: the same ones under the same numbers on all clients. Every
/// drop and take is a call that all clients get in one order; who joins later replays what followed the last
/// clearing. Modes without drops have no such manager: ask HasInstance first.
class WeaponDropManager : public SceneNetworkBehavior<WeaponDropManager>, public RemoteCallReceiver {
    REFLECTED(WeaponDropManager, SceneNetworkBehavior<WeaponDropManager>)

  public:
    using DropRef = Ref<WeaponDropController>;
    /// Nobody has more on the ground. What he drops beyond that is gone: a changed client could otherwise
    /// bury a level under weapons.
    static constexpr int MostDropsOfOne = 20;

    WeaponDropManager();
    ~WeaponDropManager() override;

    // --- Set-up ---

    /// Ends when the room's manager is there; these weapons can be dropped from then on.
    static Routine PrepareDrops(std::vector<AssetRef<WeaponParameters>> weapons);
    /// Makes further ones until so many are free, of a weapon that everybody has. Nothing for one that cannot
    /// be dropped.
    void Reserve(WeaponId id, int count);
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
    /// A weapon that doesn't come takes its number along. So who judges one otherwise than the others still
    /// has the same numbers for all that follow.
    void SkipDrop() { _dropCounter++; }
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
    void OnReturnToPool() override;

  protected:
    void PostInitialize(const Realtime::List& data) override;
    void WhenDestroyed() override;

  private:
    void DropViaServer(const Bytes& bytes, const Realtime::MessageInfo& info);
    void DropImmediatelyViaServer(const Bytes& bytes, const Realtime::MessageInfo& info);
    void TakeViaServer(const Bytes& bytes, const Realtime::MessageInfo& info);
    void ClearViaServer(int32_t generation) { ClearLocal(generation); }

    /// InvalidOperationError when there are no weapons to drop, or nobody who could.
    void CheckReady() const;
    /// Of the bound weaponry; 0 without one.
    int32_t BoundViewId() const;
    WeaponDropMessage BuildDropMessage(const Ref<WeaponController>& weapon, const Vector3& direction) const;
    /// Whether what a player has sent can lie on the ground. All clients answer alike.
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
