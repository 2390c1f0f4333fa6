#include "tarnwick/backend/client/models/ChatRecords.h"

#include "engine/runtime/Error.h"

namespace Vornhelm::Brannic {

Conversation::Conversation(std::shared_ptr<BackendUser> user, std::string lastMessage, std::int64_t time,
                           std::int32_t unreadCount)
    : _user(std::move(user)), _lastMessage(std::move(lastMessage)), _time(time), _unreadCount(unreadCount) {
    if (!_user) throw Engine::ArgumentNullError("user");
}

Conversation::Conversation(std::shared_ptr<const ChatGroup> group, std::string lastMessage, std::int64_t time,
                           std::int32_t unreadCount)
    : _group(std::move(group)), _lastMessage(std::move(lastMessage)), _time(time), _unreadCount(unreadCount) {
    if (!_group) throw Engine::ArgumentNullError("group");
}

}  // namespace Vornhelm::Brannic
