#include "tarnwick/backend/client/remote/MatchmakingRemoteEventListener.h"

#include "protocol/backend/Common.pb.h"
#include "protocol/backend/Lobbies.pb.h"
#include "protocol/backend/Relationships.pb.h"
#include "tarnwick/backend/rpc/RpcEventTable.h"

namespace Vornhelm::Brannic {

RpcSupport::RpcEventTable MatchmakingRemoteEventListener::EventTable() {
    RpcSupport::RpcEventTable table("MatchmakingRemoteEventListener");
    table.Add("onLobbyDataChanged", this, &MatchmakingRemoteEventListener::OnLobbyDataChanged);
    table.Add("onNewPlayerJoinedLobby", this, &MatchmakingRemoteEventListener::OnNewPlayerJoinedLobby);
    table.Add("onLobbyJoinableChanged", this, &MatchmakingRemoteEventListener::OnLobbyJoinableChanged);
    table.Add("onLobbyRoomGameChanged", this, &MatchmakingRemoteEventListener::OnLobbyRoomGameChanged);
    table.Add("onLobbyChatMessage", this, &MatchmakingRemoteEventListener::OnLobbyChatMessage);
    table.Add("onNewPlayerInvitedToLobby", this, &MatchmakingRemoteEventListener::OnNewPlayerInvitedToLobby);
    table.Add("onLobbyTypeChanged", this, &MatchmakingRemoteEventListener::OnLobbyTypeChanged);
    table.Add("onLobbyNameChanged", this, &MatchmakingRemoteEventListener::OnLobbyNameChanged);
    table.Add("onLobbyOwnerChanged", this, &MatchmakingRemoteEventListener::OnLobbyOwnerChanged);
    table.Add("onPlayerKickedFromLobby", this, &MatchmakingRemoteEventListener::OnPlayerKickedFromLobby);
    table.Add("onLobbyMaxMembersChanged", this, &MatchmakingRemoteEventListener::OnLobbyMaxMembersChanged);
    table.Add("onReceivedInviteToLobby", this, &MatchmakingRemoteEventListener::OnReceivedInviteToLobby);
    table.Add("onPlayerLeftLobby", this, &MatchmakingRemoteEventListener::OnPlayerLeftLobby);
    table.Add("onLobbyGameServerChanged", this, &MatchmakingRemoteEventListener::OnLobbyGameServerChanged);
    table.Add("onRevokeInviteToLobby", this, &MatchmakingRemoteEventListener::OnRevokeInviteToLobby);
    table.Add("onRefuseInviteToLobby", this, &MatchmakingRemoteEventListener::OnRefuseInviteToLobby);
    return table;
}

}  // namespace Vornhelm::Brannic
