#pragma once

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/room/NetworkObjectPool.h"
#include "tarnwick/room/NetworkView.h"
#include "tarnwick/room/RoomCallbacks.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {

/// The base of components on networked objects.
class NetworkBehavior : public RoomBehavior {
    REFLECTED(NetworkBehavior, RoomBehavior)

  public:
    Ref<Tarnwick::NetworkView> NetworkView() const { return GetComponent<Tarnwick::NetworkView>(); }
    /// The actor number of the player whose object has that id; 0 for objects of the room.
    static int32_t OwnerOfViewId(int32_t viewId) { return Realtime::View::OwnerOf(viewId); }
    /// False for calls without a sender.
    static bool IsFromLocalPlayer(const Realtime::MessageInfo& info) {
        return info.sender && info.sender->IsLocal();
    }
    /// Refuses a buffered call that was impossible when it was made. Players who join later could not judge
    /// that, so they do not get the call.
    static void Refuse(const Realtime::MessageInfo& info) { RoomService::Client().RemoveBufferedCall(info); }
};

/// The base of the match's shared managers: one networked object of type T per room, created by the master
/// client and available everywhere through `Instance`.
template <class T>
class SceneNetworkBehavior : public NetworkBehavior, public IPoolable {
  public:
    /// Throws InvalidOperationError until the object's instantiation has arrived.
    static Ref<T> Instance() {
        if (!_instance)
            throw InvalidOperationError(NameOf(typeid(T)) + " has not been instantiated in the room");
        return _instance;
    }
    static bool HasInstance() { return bool(_instance); }

    /// Raised when an instance registers. The handlers are removed when an instance is destroyed.
    static Event<>& InstanceRegistered() {
        static auto* const event = new Event<>;
        return *event;
    }

    /// Ends when the room's object exists. The master client creates it.
    static Routine InstantiationRoutine(Realtime::List data) {
        while (true) {
            Realtime::Client& client = RoomService::Client();
            // Until all events of the room have been seen, the object may still arrive.
            if (client.IsMaster() && !HasInstance() && !client.HasWaitingEvents()) {
                auto* const view = dynamic_cast<Tarnwick::NetworkView*>(client.InstantiateRoomObject(
                    NameOf(typeid(T)), Vector3::Zero, Quaternion::Identity, 0, data));
                if (!view) throw InvalidOperationError(NameOf(typeid(T)) + " could not be instantiated");
                ComponentExtensions::GetRequiredComponent<T>(Ref<Component>(view));
                // Otherwise, an error in its set-up would repeat in every frame.
                if (!HasInstance()) throw InvalidOperationError(NameOf(typeid(T)) + " could not be set up");
            }
            if (HasInstance()) co_return;
            co_yield Wait::Frame();
        }
    }

    void OnCreated() override { GetObject()->SetActive(false); }
    void Initialize() override { GetObject()->SetActive(true); }
    void OnReturnToPool() override { GetObject()->SetActive(false); }

    void OnObjectInstantiated(const Realtime::MessageInfo& info) override {
        const Log& log = Log::Of<T>();
        if (log.IsDebugEnabled()) log.Debug(NameOf(typeid(T)) + " instantiated");
        // Only the master can create room objects, but all players can create objects of their own, with any
        // name.
        if (NetworkView()->OwnerActorNumber() != 0) {
            throw InvalidOperationError("a player has created a " + NameOf(typeid(T)) + " of their own");
        }
        PostInitialize(*NetworkView()->InstantiationData());
        _instance = static_cast<T*>(this);
        InstanceRegistered().Raise();
    }

  protected:
    /// Sets the manager up with the data from the master client.
    virtual void PostInitialize(const Realtime::List& data) {}
    void WhenDestroyed() override {
        _instance = nullptr;
        InstanceRegistered().Clear();
    }

  private:
    static inline Ref<T> _instance;
};

}  // namespace Vornhelm::Tarnwick
