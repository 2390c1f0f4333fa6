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

/// A component that writes a part of the object's stream and reads it on the other clients.
class StreamObserver {
  public:
    virtual ~StreamObserver() = default;
    virtual void WriteStream(Realtime::List& values, const Realtime::MessageInfo& info) = 0;
    virtual void ReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) = 0;
};

/// Makes its object one that all players of the room have. Calls, streams and the news of the instantiation
/// go to the components beside it.
class NetworkView : public Component, public Realtime::View {
    REFLECTED(NetworkView, Component)

  public:
    using View::Owner;  // the player; a component's own Owner is another

    /// Runs an operation of a component beside this one on all clients, this one included, when the server
    /// has put the call in order: `NetworkView()->Call(&Door::OpenViaServer, 1.5f)`. Arguments that do not
    /// fit do not compile. See `RemoteCalls`.
    template <class Class, class... Parameters, class... Arguments>
    void Call(void (Class::*operation)(Parameters...), const Arguments&... arguments)  //
        requires(RemoteCalls::Signature<Parameters...>::template Takes<Arguments...>()) {
        Send(NameOf(operation), RemoteCalls::Signature<Parameters...>::Pack(arguments...), false);
    }
    /// The same, also for those who join later, until the object is destroyed or `RemoveBufferedCalls`.
    template <class Class, class... Parameters, class... Arguments>
    void CallBuffered(void (Class::*operation)(Parameters...), const Arguments&... arguments)  //
        requires(RemoteCalls::Signature<Parameters...>::template Takes<Arguments...>()) {
        Send(NameOf(operation), RemoteCalls::Signature<Parameters...>::Pack(arguments...), true);
    }
    /// Only the master client may, for objects of the room.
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
