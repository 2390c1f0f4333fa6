#pragma once

#include <atomic>
#include <map>

#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/models/ChatRecords.h"
#include "tarnwick/backend/client/remote/ChatRemoteService.h"
#include "tarnwick/backend/client/remote/FriendsRemoteService.h"

namespace Vornhelm::Brannic {

class AvatarCache;

/// Private messages with friends and in groups.
///
/// The conversations with friends follow every message and the server's events. Those in groups are loaded
/// when a session starts, and then stay as they are.
class MessagesService : public ServiceSingleton<MessagesService> {
  public:
    using Messages = std::vector<std::shared_ptr<ChatMessage>>;
    using Conversations = std::vector<std::shared_ptr<Conversation>>;

    explicit MessagesService(const std::shared_ptr<RpcSupport::RpcConnection>& connection);

    // What is known without asking the server.

    /// How many conversations have unread messages.
    std::int32_t UnreadCount() const { return _unreadCount; }
    /// Latest message first.
    Conversations GetConversations() const;
    /// By the friend's or the group's ID; null if there is none.
    std::shared_ptr<Conversation> GetConversation(const std::string& key) const;

    // Messages with a friend. Those of the local player have no sender.

    Engine::Task<Messages> GetFriendMessages(std::string friendId, std::int32_t offset, std::int32_t count);
    Engine::Task<std::shared_ptr<ChatMessage>> SendFriendMessage(std::string friendId, std::string text);
    /// Marks the friend's messages as read.
    Engine::Task<> ReadFriendMessages(std::string friendId);
    Engine::Task<> DeleteFriendMessages(std::string friendId);

    // Messages in a group. None of them has a sender.

    Engine::Task<Messages> GetGroupMessages(std::string groupId, std::int32_t offset, std::int32_t count);
    Engine::Task<> SendGroupMessage(std::string groupId, std::string text);
    Engine::Task<> ReadGroupMessages(std::string groupId);
    Engine::Task<> DeleteGroupMessages(std::string groupId);

    // Events.

    ServiceEvent<ChatMessageEventArgs> MessageReceived;
    ServiceEvent<ConversationEventArgs> ConversationUpdated;
    /// The other user's relationship, name, picture or status has changed.
    ServiceEvent<ConversationEventArgs> ConversationUserChanged;
    ServiceEvent<UnreadCountEventArgs> UnreadCountChanged;
    ServiceEvent<ConversationEventArgs> ConversationAdded;

    void Load() override;

  private:
    class ChatFriendsEventListener;
    class ChatMessagesEventListener;

    /// Makes this the last message of the conversation with the friend, which is created if there is none.
    std::shared_ptr<Conversation> TakeMessage(const std::string& friendId, const std::string& text,
                                              std::int64_t time, bool isUnread);
    void ChangeUnreadCount(std::int32_t difference);

    const ChatRemoteService _chatRemote;
    const FriendsRemoteService _friendsRemote;
    const std::shared_ptr<AvatarCache> _avatars;
    Guarded<std::map<std::string, std::shared_ptr<Conversation>>> _conversations;
    std::atomic<std::int32_t> _unreadCount = 0;
};

}  // namespace Vornhelm::Brannic
