#pragma once

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/room/RemoteCalls.h"

namespace Vornhelm::Tarnwick {

/// A component whose methods other players may call through the network view of its object.
class RemoteCallReceiver {
  public:
    virtual ~RemoteCallReceiver() = default;
    virtual const RemoteCalls& GetRemoteCalls() const = 0;
};

/// A component that adds values to the object's stream. On the other clients, it gets the whole list,
/// including what the object's other observers have added.
class StreamObserver {
  public:
    virtual ~StreamObserver() = default;
    virtual void WriteStream(Realtime::List& values, const Realtime::MessageInfo& info) = 0;
    virtual void ReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) = 0;
};

/// Makes its object exist on all clients in the room. Calls, streams and the notification of the
/// instantiation are passed to the components on the same object.
class NetworkView : public Component, public Realtime::View {
    REFLECTED(NetworkView, Component)

  public:
    using View::Owner;  // the player; not to be confused with the Owner of a component

    /// Calls a method of a component on this object on all clients, including this one, once the server has
    /// put the call in order: `NetworkView()->Call(&Door::OpenViaServer, 1.5f)`. Arguments that do not match
    /// do not compile. See `RemoteCalls`.
    template <class Class, class... Parameters, class... Arguments>
    void Call(void (Class::*operation)(Parameters...), const Arguments&... arguments)  //
        requires(RemoteCalls::Signature<Parameters...>::template Takes<Arguments...>()) {
        Send(NameOf(operation), RemoteCalls::Signature<Parameters...>::Pack(arguments...), false);
    }
    /// The same, including players who join later, until the object is destroyed or `RemoveBufferedCalls` is
    /// called.
    template <class Class, class... Parameters, class... Arguments>
    void CallBuffered(void (Class::*operation)(Parameters...), const Arguments&... arguments)  //
        requires(RemoteCalls::Signature<Parameters...>::template Takes<Arguments...>()) {
        Send(NameOf(operation), RemoteCalls::Signature<Parameters...>::Pack(arguments...), true);
    }
    /// Master client only, for room objects and for those of disconnected players.
    void RemoveBufferedCalls();

  protected:
    void WhenDestroyed() override { Forget(); }

    void OnInstantiated(const Realtime::MessageInfo& info) override;
    void OnCall(const std::string& method, const Realtime::List& arguments,
                const Realtime::MessageInfo& info) override;
    void OnWriteStream(Realtime::List& values, const Realtime::MessageInfo& info) override;
    void OnReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) override;

  private:
    template <class Class, class... Parameters>
    const std::string& NameOf(void (Class::*operation)(Parameters...)) {
        const auto receiver = ComponentExtensions::GetRequiredComponent<Class>(Ref<Component>(this));
        return receiver->GetRemoteCalls().NameOf(operation);
    }
    void Send(const std::string& method, const Realtime::List& arguments, bool isBuffered);
};

}  // namespace Vornhelm::Tarnwick
