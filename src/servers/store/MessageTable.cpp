#include "servers/store/MessageTable.h"

#include <chrono>

#include "servers/store/Store.h"

namespace Servers {

namespace {

constexpr int MessagesPerConversation = 500;

std::int64_t Now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

#define IN_CONVERSATION "((sender = ?1 AND receiver = ?2) OR (sender = ?2 AND receiver = ?1))"

}  // namespace

Message MessageTable::Send(AccountId sender, AccountId receiver, std::string_view text, std::int64_t time) {
    const Message message{sender, std::string(text), time ? time : Now()};
    Transaction change(_store);
    MarkRead(sender, receiver);
    Run("INSERT INTO messages (sender, receiver, text, time) VALUES (?, ?, ?, ?)", sender, receiver, text,
        message.time);
    Run("DELETE FROM messages WHERE id <= ifnull((SELECT id FROM messages WHERE " IN_CONVERSATION
        " ORDER BY id DESC LIMIT 1 OFFSET ?3), 0) AND " IN_CONVERSATION,
        sender, receiver, MessagesPerConversation);
    Note({Change::Kind::Message, receiver, sender});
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
    Run("UPDATE messages SET is_read = 1 WHERE receiver = ? AND sender = ? AND NOT is_read", account,
        partner);
    if (GetDatabase().ChangedRows() > 0) Note({Change::Kind::Read, account, partner});
    change.Commit();
}

std::vector<Conversation> MessageTable::Conversations(AccountId account) const {
    const auto lock = Lock();
    std::vector<Conversation> conversations;
    for (Rows row = Run("SELECT CASE sender WHEN ?1 THEN receiver ELSE sender END AS partner, "
                        "sum(receiver = ?1 AND NOT is_read) FROM messages WHERE sender = ?1 OR receiver = ?1 "
                        "GROUP BY partner ORDER BY max(id) DESC",
                        account);
         row; row.Next()) {
        conversations.push_back({row.Int(0), int(row.Int(1))});
    }
    return conversations;
}

int MessageTable::UnreadCount(AccountId account) const {
    const auto lock = Lock();
    return int(Run("SELECT count(*) FROM messages WHERE receiver = ? AND NOT is_read", account).Int(0));
}

}  // namespace Servers
