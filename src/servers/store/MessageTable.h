#pragma once

#include <string>
#include <vector>

#include "servers/store/StoreTable.h"

namespace Servers {

struct Message {
    AccountId sender = 0;
    std::string text;
    std::int64_t time = 0;  // ms since 1970
};

struct Conversation {
    AccountId partner = 0;
    int unread = 0;
    Message latest;
};

/// Private messages; the last 500 of each conversation are kept.
class MessageTable : public StoreTable {
  public:
    explicit MessageTable(Store& store) : StoreTable(store) {}

    /// Also marks what the receiver has written to the sender as read. A time of 0 means now.
    Message Send(AccountId sender, AccountId receiver, std::string_view text, std::int64_t time = 0);
    /// Newest first.
    std::vector<Message> History(AccountId account, AccountId partner, int offset, int count) const;
    void MarkRead(AccountId account, AccountId partner);

    /// Latest first: up to 100 with friends and players to whom this player has written, and up to 100 with
    /// strangers. Anybody can write to the player, so strangers could otherwise hide all the others.
    std::vector<Conversation> Conversations(AccountId account) const;
    /// Whether the account has ever written to the partner.
    bool HasWritten(AccountId account, AccountId partner) const;
    /// Counts the unread messages in what `Conversations` returns: the player could not find any others.
    int UnreadCount(AccountId account) const;
};

}  // namespace Servers
