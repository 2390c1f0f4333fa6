#include "tarnwick/backend/client/remote/FriendsRemoteEventListener.h"

#include "protocol/backend/Players.pb.h"
#include "protocol/backend/Relationships.pb.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"

namespace Vornhelm::Brannic {

RpcSupport::RpcEventTable FriendsRemoteEventListener::EventTable() {
    RpcSupport::RpcEventTable table("FriendsRemoteEventListener");
    table.Add("onNewFriendshipRequest", this, &FriendsRemoteEventListener::OnNewFriendshipRequest);
    table.Add("onFriendAvatarChanged", this, &FriendsRemoteEventListener::OnFriendAvatarChanged);
    table.Add("onPlayerStatusChanged", this, &FriendsRemoteEventListener::OnPlayerStatusChanged);
    table.Add("onFriendAdded", this, &FriendsRemoteEventListener::OnFriendAdded);
    table.Add("onFriendRemoved", this, &FriendsRemoteEventListener::OnFriendRemoved);
    table.Add("onRevokeFriendshipRequest", this, &FriendsRemoteEventListener::OnRevokeFriendshipRequest);
    table.Add("onFriendNameChanged", this, &FriendsRemoteEventListener::OnFriendNameChanged);
    return table;
}

}  // namespace Vornhelm::Brannic
