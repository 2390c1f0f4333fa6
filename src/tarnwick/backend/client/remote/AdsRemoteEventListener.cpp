#include "tarnwick/backend/client/remote/AdsRemoteEventListener.h"

#include "protocol/backend/Currencies.pb.h"
#include "protocol/backend/Inventory.pb.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"

namespace Vornhelm::Brannic {

RpcSupport::RpcEventTable AdsRemoteEventListener::EventTable() {
    RpcSupport::RpcEventTable table("AdsRemoteEventListener");
    table.Add("onAdRewarded", this, &AdsRemoteEventListener::OnAdRewarded);
    return table;
}

}  // namespace Vornhelm::Brannic
