#include "tarnwick/backend/client/services/MessagesService.h"

#include <algorithm>

#include "engine/system/DateTime.h"
#include "tarnwick/backend/client/models/Converters.h"
#include "tarnwick/backend/client/remote/FriendsRemoteEventListener.h"
#include "tarnwick/backend/client/remote/MessagesRemoteEventListener.h"
#include "tarnwick/backend/client/services/AvatarCache.h"
#include "tarnwick/backend/client/services/LocalPlayerCheck.h"

namespace Vornhelm::Brannic {

/// Keeps the record of each conversation's other user up to date. The friends service has its own records.
class MessagesService::ChatFriendsEventListener : public FriendsRemoteEventListener {
  public:
    explicit ChatFriendsEventListener(MessagesService& service) : _service(service) {}

    void OnNewFriendshipRequest(const Protobuf::RelatedPlayer& player) override { TakeRelationship(player); }
    void OnFriendAdded(const Protobuf::RelatedPlayer& player) override { TakeRelationship(player); }
    void OnFriendRemoved(const std::string& playerId) override {
        Change(playerId, [](BackendUser& user) { user.SetRelationship(RelationshipStatus::None); });
    }
    void OnRevokeFriendshipRequest(const std::string& playerId) override { OnFriendRemoved(playerId); }
    void OnFriendNameChanged(const std::string& playerId, const std::string& name) override {
        Change(playerId, [&](BackendUser& user) { user.SetName(name); });
    }
    void OnFriendAvatarChanged(const std::string& playerId, const std::string& avatarId) override {
        const auto conversation = _service.GetConversation(playerId);
        if (!conversation || conversation->IsGroup()) return;
        conversation->User()->SetAvatarId(avatarId);
        _service._avatars->LoadAndStoreAvatar(conversation->User());
        _service.ConversationUserChanged.Invoke({conversation});
    }
    void OnPlayerStatusChanged(const std::string& playerId, const Protobuf::PlayerStatus& status) override {
        Change(playerId, [&](BackendUser& user) { user.SetStatus(PlayerStatusConverter::ToModel(status)); });
    }

  private:
    void TakeRelationship(const Protobuf::RelatedPlayer& player) {
        Change(player.player().id(), [&](BackendUser& user) {
            user.SetRelationship(RelationshipStatusMapper::ToModel(player.relationshipstatus()));
        });
    }

    template <class Function>
    void Change(const std::string& playerId, Function change) {
        const auto conversation = _service.GetConversation(playerId);
        if (!conversation || conversation->IsGroup()) return;
        change(*conversation->User());
        _service.ConversationUserChanged.Invoke({conversation});
    }

    MessagesService& _service;
};

class MessagesService::ChatMessagesEventListener : public MessagesRemoteEventListener {
  public:
    explicit ChatMessagesEventListener(MessagesService& service) : _service(service) {}

    void OnMsgFromFriend(const Protobuf::ChatMessage& message) override {
        const auto conversation =
            _service.TakeMessage(message.senderid(), message.text(), message.time(), true);
        _service.MessageReceived.Invoke({ChatMessageConverter::ToModel(message, conversation->User())});
    }

  private:
    MessagesService& _service;
};

MessagesService::MessagesService(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection),
      _chatRemote(connection),
      _friendsRemote(connection),
      _avatars(AvatarCache::Instance()) {
    Listen(std::make_shared<ChatFriendsEventListener>(*this));
    Listen(std::make_shared<ChatMessagesEventListener>(*this));
}

void MessagesService::Load() {
    _unreadCount = _chatRemote.GetUnreadChatUsersCount();

    std::map<std::string, std::shared_ptr<Conversation>> conversations;
    std::vector<std::shared_ptr<BackendPlayer>> players;
    for (const auto& message : _chatRemote.GetChatUsers()) {
        const auto conversation = ConversationConverter::ToModel(message, message.has_group());
        conversations.try_emplace(conversation->Key(), conversation);
        if (conversation->IsGroup()) {
            const auto& members = conversation->Group()->Members;
            players.insert(players.end(), members.begin(), members.end());
        } else {
            players.push_back(conversation->User());
        }
    }
    _conversations.Set(std::move(conversations));
    _avatars->LoadAndStoreAvatars(players);
}

// --- What is known without asking the server ---

MessagesService::Conversations MessagesService::GetConversations() const {
    // Copy the times, because they may change during sorting.
    std::vector<std::pair<std::int64_t, std::shared_ptr<Conversation>>> byTime;
    for (const auto& [key, conversation] : _conversations.Get()) {
        byTime.emplace_back(conversation->Time(), conversation);
    }
    std::ranges::sort(byTime, std::greater());
    Conversations conversations;
    for (const auto& [time, conversation] : byTime) conversations.push_back(conversation);
    return conversations;
}

std::shared_ptr<Conversation> MessagesService::GetConversation(const std::string& key) const {
    return _conversations.Read([&](const auto& conversations) {
        const auto found = conversations.find(key);
        return found == conversations.end() ? nullptr : found->second;
    });
}

// --- Messages with a friend ---

Engine::Task<MessagesService::Messages> MessagesService::GetFriendMessages(std::string friendId,
                                                                           std::int32_t offset,
                                                                           std::int32_t count) {
    return RunAsync([=, this] {
        Messages messages;
        for (const auto& message : _chatRemote.GetFriendMsgs(friendId, offset, count)) {
            std::shared_ptr<BackendUser> sender;
            if (!LocalPlayerCheck::IsLocalPlayer(message.senderid())) {
                const auto conversation = GetConversation(message.senderid());
                if (!conversation) {
                    throw Engine::KeyNotFoundError("there is no conversation with player " +
                                                   message.senderid());
                }
                sender = conversation->User();
            }
            messages.push_back(ChatMessageConverter::ToModel(message, sender));
        }
        return messages;
    });
}

Engine::Task<std::shared_ptr<ChatMessage>> MessagesService::SendFriendMessage(std::string friendId,
                                                                              std::string text) {
    return RunAsync([=, this] {
        _chatRemote.SendFriendMsg(friendId, text);
        const std::int64_t now = Engine::DateTime::Now();
        TakeMessage(friendId, text, now, false);
        return std::make_shared<ChatMessage>(ChatMessage{nullptr, text, now, false});
    });
}

Engine::Task<> MessagesService::ReadFriendMessages(std::string friendId) {
    return RunAsync([=, this] {
        const auto conversation = GetConversation(friendId);
        if (!conversation) return;
        _chatRemote.ReadFriendMsgs(friendId);
        if (conversation->ClearUnread() > 0) ChangeUnreadCount(-1);
        ConversationUpdated.Invoke({conversation});
    });
}

Engine::Task<> MessagesService::DeleteFriendMessages(std::string friendId) {
    return RunAsync([=, this] {
        _chatRemote.DeleteFriendMsgs(friendId);
        _conversations.Change([&](auto& conversations) { conversations.erase(friendId); });
    });
}

std::shared_ptr<Conversation> MessagesService::TakeMessage(const std::string& friendId,
                                                           const std::string& text, std::int64_t time,
                                                           bool isUnread) {
    auto conversation = GetConversation(friendId);
    const bool isNew = !conversation;
    if (isNew) {
        const auto player = _friendsRemote.GetPlayerFriendById(friendId);
        if (!player) throw Engine::ArgumentNullError("the backend knows no player " + friendId);
        const auto user = BackendUserConverter::ToModel(*player);
        _avatars->LoadAndStoreAvatar(user);
        conversation = _conversations.Change([&](auto& conversations) {
            auto made = std::make_shared<Conversation>(user, text, time, 0);
            return conversations.try_emplace(friendId, std::move(made)).first->second;
        });
    }
    conversation->SetLastMessage(text);
    conversation->SetTime(time);
    if (isUnread && conversation->AddUnread() == 0) ChangeUnreadCount(1);
    (isNew ? ConversationAdded : ConversationUpdated).Invoke({conversation});
    return conversation;
}

void MessagesService::ChangeUnreadCount(std::int32_t difference) {
    UnreadCountChanged.Invoke({_unreadCount += difference});
}

// --- Messages in a group ---

Engine::Task<MessagesService::Messages> MessagesService::GetGroupMessages(std::string groupId,
                                                                          std::int32_t offset,
                                                                          std::int32_t count) {
    return RunAsync([=, this] {
        return ChatMessageConverter::ToModelList(_chatRemote.GetGroupMsgs(groupId, offset, count));
    });
}
Engine::Task<> MessagesService::SendGroupMessage(std::string groupId, std::string text) {
    return RunAsync([=, this] { _chatRemote.SendGroupMsg(groupId, text); });
}
Engine::Task<> MessagesService::ReadGroupMessages(std::string groupId) {
    return RunAsync([=, this] { _chatRemote.ReadGroupMsgs(groupId); });
}
Engine::Task<> MessagesService::DeleteGroupMessages(std::string groupId) {
    return RunAsync([=, this] { _chatRemote.DeleteGroupMsgs(groupId); });
}

}  // namespace Vornhelm::Brannic
