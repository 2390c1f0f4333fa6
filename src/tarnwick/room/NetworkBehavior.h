#pragma once

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/room/NetworkObjectPool.h"
#include "tarnwick/room/NetworkView.h"
#include "tarnwick/room/RoomCallbacks.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {

/// Base of the components that stand for a networked object.
class NetworkBehavior : public RoomBehavior {
    REFLECTED(NetworkBehavior, RoomBehavior)

  public:
    Ref<Tarnwick::NetworkView> NetworkView() const { return GetComponent<Tarnwick::NetworkView>(); }
    /// The actor number of the player whose object has that id; 0 for objects of the room.
    static int32_t OwnerOfViewId(int32_t viewId) { return Realtime::View::OwnerOf(viewId); }
    /// False for a call without a sender.
    static bool IsFromLocalPlayer(const Realtime::MessageInfo& info) {
        return info.sender && info.sender->IsLocal();
    }
    /// For a buffered call that cannot be true, as all who were there can see. Who joins later could not: he
    /// is not told of it.
    static void Refuse(const Realtime::MessageInfo& info) { RoomService::Client().RemoveBufferedCall(info); }
};

/// Base of the match's shared managers: one networked object of type T in each room, made by the master
/// client and found by everybody through `Instance`.
template <class T>
class SceneNetworkBehavior : public NetworkBehavior, public IPoolable {
  public:
    /// InvalidOperationError until the object's instantiation has arrived.
    static Ref<T> Instance() {
        if (!_instance)
            throw InvalidOperationError(NameOf(typeid(T)) + " has not been instantiated in the room");
        return _instance;
    }
    static bool HasInstance() { return bool(_instance); }

    /// Raised when an instance registers; forgotten when one is destroyed.
    static Event<>& InstanceRegistered() {
        static auto* const event = new Event<>;
        return *event;
    }

    /// Ends when the room's object is there. The master client makes it.
    static Routine InstantiationRoutine(Realtime::List data) {
        while (true) {
            Realtime::Client& client = RoomService::Client();
            // Who has not yet seen all events of the room cannot know that there is none.
            if (client.IsMaster() && !HasInstance() && !client.HasWaitingEvents()) {
                auto* const view = dynamic_cast<Tarnwick::NetworkView*>(client.InstantiateRoomObject(
                    NameOf(typeid(T)), Vector3::Zero, Quaternion::Identity, 0, data));
                if (!view) throw InvalidOperationError(NameOf(typeid(T)) + " could not be instantiated");
                ComponentExtensions::GetRequiredComponent<T>(Ref<Component>(view));
                // Without this an error of its set-up would come again in every frame.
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
        // Only the master can make objects of the room; under an id of his own, a player can use any name.
        if (NetworkView()->OwnerActorNumber() != 0) {
            throw InvalidOperationError("a player has made a " + NameOf(typeid(T)) + " of his own");
        }
        PostInitialize(*NetworkView()->InstantiationData());
        _instance = static_cast<T*>(this);
        InstanceRegistered().Raise();
    }

  protected:
    /// Sets the manager up with what the master client gave along.
    virtual void PostInitialize(const Realtime::List& data) {}
    void WhenDestroyed() override {
        _instance = nullptr;
        InstanceRegistered().Clear();
    }

  private:
    static inline Ref<T> _instance;
};

}  // namespace Vornhelm::Tarnwick
