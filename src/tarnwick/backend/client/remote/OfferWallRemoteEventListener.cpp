#include "tarnwick/backend/client/remote/OfferWallRemoteEventListener.h"

#include "protocol/backend/Currencies.pb.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"

namespace Vornhelm::Brannic {

RpcSupport::RpcEventTable OfferWallRemoteEventListener::EventTable() {
    RpcSupport::RpcEventTable table("OfferWallRemoteEventListener");
    table.Add("onOfferWallRewarded", this, &OfferWallRemoteEventListener::OnOfferWallRewarded);
    return table;
}

}  // namespace Vornhelm::Brannic
