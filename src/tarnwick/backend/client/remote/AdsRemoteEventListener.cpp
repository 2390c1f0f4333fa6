#include "tarnwick/backend/client/remote/AdsRemoteEventListener.h"

#include "tarnwick/backend/protocol/Currencies.pb.h"
#include "tarnwick/backend/protocol/Inventory.pb.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"

namespace Vornhelm::Brannic {

RpcSupport::RpcEventTable AdsRemoteEventListener::EventTable() {
    RpcSupport::RpcEventTable table("AdsRemoteEventListener");
    table.Add("onAdRewarded", this, &AdsRemoteEventListener::OnAdRewarded);
    return table;
}

}  // namespace Vornhelm::Brannic
