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

/// Everything that the services store about their players, in one file that they share.
///
/// The operations are in a table class for each subject, and can be called from any thread. Each is complete
/// by itself: its change is stored when it returns. Several changes that belong together are made in a
/// Transaction. A change has to be flushed before anybody outside is notified of it.
class Store {
  public:
    /// Opens or creates the file. A damaged one is renamed and reported, and replaced by a new one with
    /// everything that can still be read. `pictures` is the folder with the built-in players' pictures.
    explicit Store(const std::filesystem::path& file,
                   const std::filesystem::path& pictures = "assets/Services");

    AccountTable& Accounts() { return _accounts; }
    ItemTable& Items() { return _items; }
    RelationTable& Relations() { return _relations; }
    MessageTable& Messages() { return _messages; }
    FileTable& Files() { return _files; }
    MatchTable& Matches() { return _matches; }
    /// Who is connected, and where they play. This is not kept in the file.
    Presence& Players() { return _presence; }

    /// Waits until everything stored so far would survive a power failure. Simultaneous calls share one wait.
    void Flush();
    bool IsFlushed() const { return _flushed == _stored; }

    /// Counts these bytes against what a network may store (see NetworkOf). Returns false if that would be
    /// exceeded. The limit keeps one machine with hundreds of accounts from filling the disk. An empty name
    /// has none.
    bool TakeSpace(const std::string& network, size_t bytes);

    /// Raised for each change once it is stored, in order, before the operation or its Transaction's Commit
    /// returns. The store is locked during the call: handlers may read it, but must not wait for another
    /// thread.
    Engine::Event<const Change&> Changed;

  private:
    friend class Transaction;
    friend class StoreTable;

    std::recursive_mutex _mutex;
    std::unique_ptr<Database> _database;
    std::atomic<std::int64_t> _stored = 0, _flushed = 0;  // numbers of transactions
    std::mutex _flushing;
    // The open transactions; the outermost one does the work.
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
    Realtime::NetworkRateLimits _space{4 << 10, 64 << 20};  // 350 MB per day
};

/// Combines several changes: either Commit stores all of them, or none is stored. The store stays locked
/// until the end.
///
///     Transaction change(store);
///     if (!store.Items().Pay(account, Currency::Coins, price)) return false;  // nothing has happened
///     store.Items().Add(account, definition, ItemState::New);
///     change.Commit();
///
/// A transaction inside another is part of it. If a part ends without Commit, the whole cannot be committed.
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
