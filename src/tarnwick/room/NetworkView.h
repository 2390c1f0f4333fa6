#pragma once

#include "realtime/View.h"
#include "tarnwick/core/Engine.h"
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
    /// Runs a method of a component on this object, on all clients, in the order of the room.
    void Call(const std::string& method, const Realtime::List& arguments, bool isBuffered = false);

  protected:
    void WhenDestroyed() override { Forget(); }

    void OnInstantiated(const Realtime::MessageInfo& info) override;
    void OnCall(const std::string& method, const Realtime::List& arguments,
                const Realtime::MessageInfo& info) override;
    void OnWriteStream(Realtime::List& values, const Realtime::MessageInfo& info) override;
    void OnReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) override;
};

}  // namespace Vornhelm::Tarnwick
