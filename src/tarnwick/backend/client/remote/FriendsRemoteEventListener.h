#pragma once

#include <string>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcEventListener.h"

namespace Vornhelm::Brannic {

/// Events about the local player's friends and friend requests.
class FriendsRemoteEventListener : public RpcSupport::RpcEventListener {
  public:
    RpcSupport::RpcEventTable EventTable() override;

    virtual void OnNewFriendshipRequest(const Protobuf::RelatedPlayer& player) = 0;
    virtual void OnFriendAvatarChanged(const std::string& playerId, const std::string& avatarId) = 0;
    virtual void OnPlayerStatusChanged(const std::string& playerId, const Protobuf::PlayerStatus& status) = 0;
    virtual void OnFriendAdded(const Protobuf::RelatedPlayer& player) = 0;
    virtual void OnFriendRemoved(const std::string& playerId) = 0;
    virtual void OnRevokeFriendshipRequest(const std::string& playerId) = 0;
    virtual void OnFriendNameChanged(const std::string& playerId, const std::string& name) = 0;
};

}  // namespace Vornhelm::Brannic
