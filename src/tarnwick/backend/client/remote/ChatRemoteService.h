#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Private messages with friends and in groups.
class ChatRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit ChatRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Returns the conversations.
    std::vector<Protobuf::ChatUser> GetChatUsers(const CancellationToken& token = {}) const;
    /// How many conversations have unread messages.
    std::int32_t GetUnreadChatUsersCount(const CancellationToken& token = {}) const;
    std::vector<Protobuf::ChatMessage> GetFriendMsgs(const std::string& playerId, std::int32_t offset,
                                                     std::int32_t count,
                                                     const CancellationToken& token = {}) const;
    std::vector<Protobuf::ChatMessage> GetGroupMsgs(const std::string& groupId, std::int32_t offset,
                                                    std::int32_t count,
                                                    const CancellationToken& token = {}) const;
    void SendFriendMsg(const std::string& playerId, const std::string& text,
                       const CancellationToken& token = {}) const;
    void SendGroupMsg(const std::string& groupId, const std::string& text,
                      const CancellationToken& token = {}) const;
    /// Marks the messages as read.
    void ReadFriendMsgs(const std::string& playerId, const CancellationToken& token = {}) const;
    void ReadGroupMsgs(const std::string& groupId, const CancellationToken& token = {}) const;
    void DeleteFriendMsgs(const std::string& playerId, const CancellationToken& token = {}) const;
    void DeleteGroupMsgs(const std::string& groupId, const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
