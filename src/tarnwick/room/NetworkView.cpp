#include "tarnwick/room/NetworkView.h"

#include "tarnwick/core/LogException.h"
#include "tarnwick/room/RoomCallbacks.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick {

FIELDS(RoomBehavior)
FIELDS(NetworkView)

void NetworkView::Call(const std::string& method, const Realtime::List& arguments, bool isBuffered) {
    RoomService::Client().Call(*this, method, arguments, isBuffered);
}

void NetworkView::OnInstantiated(const Realtime::MessageInfo& info) {
    for (const auto& component : GetComponents<RoomCallbacks>()) component->OnObjectInstantiated(info);
}

void NetworkView::OnCall(const std::string& method, const Realtime::List& arguments,
                         const Realtime::MessageInfo& info) {
    bool isKnown = false;
    for (const auto& receiver : GetComponents<RemoteCallReceiver>()) {
        const RemoteCalls::Method* const found = receiver->GetRemoteCalls().Find(method);
        if (!found) continue;
        isKnown = true;
        // A bad call must not keep the next events from being handled.
        try {
            found->call(dynamic_cast<Component&>(*receiver), arguments, info);
        } catch (...) {
            LogException::Report(std::current_exception());
        }
    }
    if (!isKnown) throw ArgumentError(Format("'{0}' has no remote call '{1}'", Name(), method));
}

void NetworkView::OnWriteStream(Realtime::List& values, const Realtime::MessageInfo& info) {
    for (const auto& observer : GetComponents<StreamObserver>()) observer->WriteStream(values, info);
}
void NetworkView::OnReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) {
    for (const auto& observer : GetComponents<StreamObserver>()) observer->ReadStream(values, info);
}

}  // namespace Vornhelm::Tarnwick
