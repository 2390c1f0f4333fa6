#include "tarnwick/backend/client/remote/ChatRemoteService.h"

#include "protocol/backend/Chat.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

ChatRemoteService::ChatRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "ChatRemoteService") {}

std::vector<Protobuf::ChatUser> ChatRemoteService::GetChatUsers(const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::ChatUser>>("getChatUsers", token);
}

std::int32_t ChatRemoteService::GetUnreadChatUsersCount(const CancellationToken& token) const {
    return Invoke<std::int32_t>("getUnreadChatUsersCount", token);
}

std::vector<Protobuf::ChatMessage> ChatRemoteService::GetFriendMsgs(const std::string& playerId,
                                                                    std::int32_t offset, std::int32_t count,
                                                                    const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::ChatMessage>>("getFriendMsgs", token, playerId, offset, count);
}

std::vector<Protobuf::ChatMessage> ChatRemoteService::GetGroupMsgs(const std::string& groupId,
                                                                   std::int32_t offset, std::int32_t count,
                                                                   const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::ChatMessage>>("getGroupMsgs", token, groupId, offset, count);
}

void ChatRemoteService::SendFriendMsg(const std::string& playerId, const std::string& text,
                                      const CancellationToken& token) const {
    Invoke<void>("sendFriendMsg", token, playerId, text);
}

void ChatRemoteService::SendGroupMsg(const std::string& groupId, const std::string& text,
                                     const CancellationToken& token) const {
    Invoke<void>("sendGroupMsg", token, groupId, text);
}

void ChatRemoteService::ReadFriendMsgs(const std::string& playerId, const CancellationToken& token) const {
    Invoke<void>("readFriendMsgs", token, playerId);
}

void ChatRemoteService::ReadGroupMsgs(const std::string& groupId, const CancellationToken& token) const {
    Invoke<void>("readGroupMsgs", token, groupId);
}

void ChatRemoteService::DeleteFriendMsgs(const std::string& playerId, const CancellationToken& token) const {
    Invoke<void>("deleteFriendMsgs", token, playerId);
}

void ChatRemoteService::DeleteGroupMsgs(const std::string& groupId, const CancellationToken& token) const {
    Invoke<void>("deleteGroupMsgs", token, groupId);
}

}  // namespace Vornhelm::Brannic
