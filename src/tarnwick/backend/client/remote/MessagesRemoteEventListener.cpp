#include "tarnwick/backend/client/remote/MessagesRemoteEventListener.h"

#include "protocol/backend/Chat.pb.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"

namespace Vornhelm::Brannic {

RpcSupport::RpcEventTable MessagesRemoteEventListener::EventTable() {
    RpcSupport::RpcEventTable table("MessagesRemoteEventListener");
    table.Add("onMsgFromFriend", this, &MessagesRemoteEventListener::OnMsgFromFriend);
    return table;
}

}  // namespace Vornhelm::Brannic
