#pragma once

#include <atomic>
#include <filesystem>
#include <mutex>
#include <vector>

#include "engine/runtime/Event.h"
#include "realtime/sharing/Networks.h"
#include "servers/store/AccountTable.h"
#include "servers/store/Change.h"
#include "servers/store/Database.h"
#include "servers/store/FileTable.h"
#include "servers/store/ItemTable.h"
#include "servers/store/MatchTable.h"
#include "servers/store/MessageTable.h"
#include "servers/store/Presence.h"
#include "servers/store/RelationTable.h"

namespace Servers {

/// Everything that the services keep about their players, in one file that all of them use.
///
/// The operations stand in a table for each subject. Any thread may call them. Each is complete by itself:
/// when it returns, its change is stored. Several changes that belong together stand in a Transaction. Before
/// somebody outside hears of a change, it has to be flushed.
class Store {
  public:
    /// Opens the file, or makes it. A damaged one is renamed and reported, and a new one begun with all that
    /// can be read of it. The folder holds the pictures of the built-in players.
    explicit Store(const std::filesystem::path& file,
                   const std::filesystem::path& pictures = "assets/Services");

    AccountTable& Accounts() { return _accounts; }
    ItemTable& Items() { return _items; }
    RelationTable& Relations() { return _relations; }
    MessageTable& Messages() { return _messages; }
    FileTable& Files() { return _files; }
    MatchTable& Matches() { return _matches; }
    /// Who is connected and where he plays. This is not kept in the file.
    Presence& Players() { return _presence; }

    /// Waits until all that is stored would outlive a loss of power. Those who come together share one wait.
    void Flush();
    bool IsFlushed() const { return _flushed == _stored; }

    /// Whether a network may have so many more bytes kept, see NetworkOf: one machine has hundreds of
    /// accounts, which write to each other, and would fill the disk for all. Without a name there is no
    /// limit.
    bool TakeSpace(const std::string& network, size_t bytes);

    /// Raised for each change once it is stored, in order, before the operation returns. The store is locked
    /// meanwhile: a handler may read it, but must not wait for another thread.
    Engine::Event<const Change&> Changed;

  private:
    friend class Transaction;
    friend class StoreTable;

    std::recursive_mutex _mutex;
    std::unique_ptr<Database> _database;
    std::atomic<std::int64_t> _stored = 0, _flushed = 0;  // transactions
    std::mutex _flushing;
    // The transactions under way; the outermost one does the work.
    int _depth = 0;
    bool _isUndone = false;
    std::vector<Change> _changes;

    AccountTable _accounts{*this};
    ItemTable _items{*this};
    RelationTable _relations{*this};
    MessageTable _messages{*this};
    FileTable _files{*this};
    MatchTable _matches{*this};
    Presence _presence;
    Realtime::Paces _space{4 << 10, 64 << 20};  // 350 MB a day
};

/// Makes several changes one: all of them are stored by Commit, or none. The store is locked until the end.
///
///     Transaction change(store);
///     if (!store.Items().Pay(account, Currency::Coins, price)) return false;  // nothing has happened
///     store.Items().Add(account, definition, ItemState::New);
///     change.Commit();
///
/// One inside another is a part of it; when a part ends without Commit, the whole cannot be committed.
class Transaction {
  public:
    explicit Transaction(Store& store);
    ~Transaction();
    Transaction(const Transaction&) = delete;

    void Commit();

  private:
    Store& _store;
    std::unique_lock<std::recursive_mutex> _lock;
    bool _isCommitted = false;
};

}  // namespace Servers
