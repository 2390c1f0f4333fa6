#include "tarnwick/room/NetworkView.h"

#include "tarnwick/room/RoomCallbacks.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {

FIELDS(RoomBehavior)
FIELDS(NetworkView)

void NetworkView::Send(const std::string& method, const Realtime::List& arguments, bool isBuffered) {
    RoomService::Client().Call(*this, method, arguments, isBuffered);
}
void NetworkView::RemoveBufferedCalls() {
    RoomService::Client().RemoveBufferedCalls(*this);
}

void NetworkView::OnInstantiated(const Realtime::MessageInfo& info) {
    for (const auto& component : GetComponents<RoomCallbacks>()) component->OnObjectInstantiated(info);
}

void NetworkView::OnCall(const std::string& method, const Realtime::List& arguments,
                         const Realtime::MessageInfo& info) {
    const auto reject = [&, object = Name(), view = ViewId()](const std::string& reason) {
        RoomService::Client().RecordError(Format("{0} of {1} (view {2}), called by player {3}: {4}", method,
                                                 object, view, info.senderActorNumber, reason));
    };
    bool isKnown = false;
    for (const auto& receiver : GetComponents<RemoteCallReceiver>()) {
        const RemoteCalls::Method* const found = receiver->GetRemoteCalls().Find(method);
        if (!found) continue;
        isKnown = true;
        if (!found->IsAllowed(arguments, info)) continue;
        // An error in one component must not affect the next one.
        try {
            found->run(dynamic_cast<Component&>(*receiver), arguments, info);
        } catch (...) {
            reject(Describe(std::current_exception()));
        }
    }
    if (!isKnown) reject("there is no such remote call");
}

void NetworkView::OnWriteStream(Realtime::List& values, const Realtime::MessageInfo& info) {
    for (const auto& observer : GetComponents<StreamObserver>()) observer->WriteStream(values, info);
}
void NetworkView::OnReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) {
    for (const auto& observer : GetComponents<StreamObserver>()) observer->ReadStream(values, info);
}

}  // namespace Vornhelm::Tarnwick
