#include "servers/store/MessageTable.h"

#include <algorithm>
#include <chrono>

#include "servers/store/Store.h"

namespace Servers {

namespace {

constexpr int MessagesPerConversation = 500;
constexpr int ConversationsOfAKind = 100;

std::int64_t Now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

/// Written like the index on messages, so that queries use it.
#define IN_CONVERSATION "min(sender, receiver) = min(?1, ?2) AND max(sender, receiver) = max(?1, ?2)"

}  // namespace

Message MessageTable::Send(AccountId sender, AccountId receiver, std::string_view text, std::int64_t time) {
    Transaction change(_store);
    if (time == 0) {
        // Later than the previous message, because the game sorts messages by time.
        const Rows before = Run(
            "SELECT time FROM messages WHERE " IN_CONVERSATION " ORDER BY id DESC LIMIT 1", sender, receiver);
        time = std::max(Now(), before ? before.Int(0) + 1 : 0);
    }
    const Message message{sender, std::string(text), time};
    MarkRead(sender, receiver);
    Run("INSERT INTO messages (sender, receiver, text, time) VALUES (?, ?, ?, ?)", sender, receiver, text,
        message.time);
    const std::int64_t id = GetDatabase().LastKey();
    Run("DELETE FROM messages WHERE id <= ifnull((SELECT id FROM messages WHERE " IN_CONVERSATION
        " ORDER BY id DESC LIMIT 1 OFFSET ?3), 0) AND " IN_CONVERSATION,
        sender, receiver, MessagesPerConversation);
    const auto note = [&](AccountId account, AccountId partner, int unread) {
        Run("INSERT INTO conversations VALUES (?1, ?2, ?3, ?4, NOT ?4) ON CONFLICT DO UPDATE SET "
            "latest = ?3, unread = min(unread + ?4, ?5), has_written = has_written OR NOT ?4",
            account, partner, id, unread, MessagesPerConversation);
    };
    note(sender, receiver, 0);
    note(receiver, sender, 1);
    RecordChange({Change::Kind::Message, receiver, sender});
    change.Commit();
    return message;
}

std::vector<Message> MessageTable::History(AccountId account, AccountId partner, int offset,
                                           int count) const {
    const auto lock = Lock();
    std::vector<Message> messages;
    for (Rows row = Run("SELECT sender, text, time FROM messages WHERE " IN_CONVERSATION
                        " ORDER BY id DESC LIMIT ?3 OFFSET ?4",
                        account, partner, count, offset);
         row; row.Next()) {
        messages.push_back({row.Int(0), row.Text(1), row.Int(2)});
    }
    return messages;
}

void MessageTable::MarkRead(AccountId account, AccountId partner) {
    Transaction change(_store);
    Run("UPDATE conversations SET unread = 0 WHERE account = ? AND partner = ? AND unread > 0", account,
        partner);
    if (GetDatabase().ChangedRows() > 0) RecordChange({Change::Kind::Read, account, partner});
    change.Commit();
}

std::vector<Conversation> MessageTable::Conversations(AccountId account) const {
    const auto lock = Lock();
    std::vector<Conversation> conversations;
    for (Rows row =
             Run("SELECT partner, unread, sender, text, time FROM ("
                 "SELECT *, row_number() OVER (PARTITION BY has_written OR EXISTS (SELECT 1 FROM relations "
                 "WHERE account = ?1 AND other = partner AND relation = ?2) ORDER BY latest DESC) AS place "
                 "FROM conversations WHERE account = ?1) "
                 "JOIN messages ON id = latest WHERE place <= ?3 ORDER BY latest DESC",
                 account, int(Relation::Friend), ConversationsOfAKind);
         row; row.Next()) {
        conversations.push_back({row.Int(0), int(row.Int(1)), {row.Int(2), row.Text(3), row.Int(4)}});
    }
    return conversations;
}

bool MessageTable::HasWritten(AccountId account, AccountId partner) const {
    const auto lock = Lock();
    const Rows row =
        Run("SELECT has_written FROM conversations WHERE account = ? AND partner = ?", account, partner);
    return row && row.Int(0) != 0;
}

int MessageTable::UnreadCount(AccountId account) const {
    int count = 0;
    for (const Conversation& conversation : Conversations(account)) count += conversation.unread;
    return count;
}

}  // namespace Servers
