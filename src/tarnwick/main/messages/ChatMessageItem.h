#pragma once

#include "tarnwick/backend/client/models/ChatRecords.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// A row in the list of chats: a conversation, and the partner's invitation to a party, if there is one. Two
/// items are equal if they have the same partner, whatever else they contain.
class ChatMessageItem {
  public:
    using ConversationRef = std::shared_ptr<Brannic::Conversation>;
    using InviteRef = std::shared_ptr<const Brannic::LobbyInvite>;

    /// Creates an empty item, whose partner, messages and time must not be read.
    ChatMessageItem() = default;
    explicit ChatMessageItem(ConversationRef conversation, InviteRef invite = nullptr)
        : _conversation(std::move(conversation)), _invite(std::move(invite)) {
        if (!_conversation) throw Engine::ArgumentNullError("a chat needs a conversation");
    }
    explicit operator bool() const { return _conversation != nullptr; }

    const ConversationRef& Conversation() const { return _conversation; }
    const InviteRef& Invite() const { return _invite; }
    bool HasInvite() const { return _invite != nullptr; }

    const std::shared_ptr<Brannic::BackendUser>& User() const { return _conversation->User(); }
    int UnreadCount() const { return _conversation->UnreadCount(); }
    std::string LastText() const { return _conversation->LastMessage(); }
    /// Returns the time of the invitation, or else of the last message, in ms since 1970.
    std::int64_t Time() const { return _invite ? _invite->Time : _conversation->Time(); }

    /// Returns the id of the partner or of the group.
    std::string Key() const { return _conversation ? _conversation->Key() : std::string(); }
    bool operator==(const ChatMessageItem& other) const { return Key() == other.Key(); }

  private:
    ConversationRef _conversation;
    InviteRef _invite;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages
