#pragma once

#include <utility>
#include <vector>

#include "tarnwick/backend/client/models/BackendUser.h"

namespace Vornhelm::Brannic {

struct ChatMessage {
    /// Null in groups, and for the local player's own messages if they come from the backend.
    std::shared_ptr<BackendUser> Sender;
    std::string Text;
    std::int64_t Time = 0;  // ms since 1970
    bool IsRead = false;
};

/// Players who chat with each other.
struct ChatGroup {
    std::string Id;
    std::string Name;
    std::string OwnerId;
    std::vector<std::shared_ptr<BackendPlayer>> Members;
};

/// A conversation with one other user or in a group. The backend's threads change it while others read.
class Conversation {
  public:
    /// Throws if the user or the group is missing.
    Conversation(std::shared_ptr<BackendUser> user, std::string lastMessage, std::int64_t time,
                 std::int32_t unreadCount);
    Conversation(std::shared_ptr<const ChatGroup> group, std::string lastMessage, std::int64_t time,
                 std::int32_t unreadCount);

    /// One of the two is null.
    const std::shared_ptr<BackendUser>& User() const { return _user; }
    const std::shared_ptr<const ChatGroup>& Group() const { return _group; }
    bool IsGroup() const { return _group != nullptr; }
    /// The id of the user or of the group.
    std::string Key() const { return IsGroup() ? _group->Id : _user->Id(); }

    std::string LastMessage() const { return _lastMessage.Get(); }
    void SetLastMessage(std::string text) { _lastMessage.Set(std::move(text)); }
    /// Of the last message, ms since 1970.
    std::int64_t Time() const { return _time.Get(); }
    void SetTime(std::int64_t time) { _time.Set(time); }
    std::int32_t UnreadCount() const { return _unreadCount.Get(); }
    void SetUnreadCount(std::int32_t count) { _unreadCount.Set(count); }
    /// Adds one, or sets it to 0. Both return the previous count.
    std::int32_t AddUnread() {
        return _unreadCount.Change([](std::int32_t& count) { return count++; });
    }
    std::int32_t ClearUnread() {
        return _unreadCount.Change([](std::int32_t& count) { return std::exchange(count, 0); });
    }

  private:
    const std::shared_ptr<BackendUser> _user;
    const std::shared_ptr<const ChatGroup> _group;
    Guarded<std::string> _lastMessage;
    Guarded<std::int64_t> _time;
    Guarded<std::int32_t> _unreadCount;
};

// The arguments of the messages service's events.

struct ChatMessageEventArgs {
    std::shared_ptr<ChatMessage> Message;
};
struct ConversationEventArgs {
    std::shared_ptr<Brannic::Conversation> Conversation;
};
struct UnreadCountEventArgs {
    std::int32_t Count;
};

}  // namespace Vornhelm::Brannic
