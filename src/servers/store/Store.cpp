#include "servers/store/Store.h"

#include <sodium.h>

#include <fstream>
#include <limits>

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "servers/store/Seed.h"

namespace Servers {

namespace {

/// Each step upgrades the store to the next version.
constexpr const char* Steps[] = {R"(
    CREATE TABLE secrets (name TEXT PRIMARY KEY, value BLOB NOT NULL);

    CREATE TABLE accounts (
        id INTEGER PRIMARY KEY,
        login BLOB UNIQUE,             -- hash of the token; null for built-in players
        password TEXT,                 -- salted hash
        name TEXT NOT NULL,
        name_key TEXT NOT NULL UNIQUE, -- the name in lower case
        avatar TEXT NOT NULL DEFAULT '',
        experience INTEGER NOT NULL DEFAULT 0,
        assists INTEGER NOT NULL DEFAULT 0,
        deaths INTEGER NOT NULL DEFAULT 0,
        matches INTEGER NOT NULL DEFAULT 0,
        coins INTEGER NOT NULL DEFAULT 0 CHECK (coins >= 0),
        gold INTEGER NOT NULL DEFAULT 0 CHECK (gold >= 0));
    CREATE TABLE sessions (token BLOB PRIMARY KEY, account INTEGER NOT NULL REFERENCES accounts, opened INTEGER NOT NULL);
    CREATE TABLE stats (account INTEGER NOT NULL REFERENCES accounts, name TEXT NOT NULL, value INTEGER NOT NULL,
        PRIMARY KEY (account, name)) WITHOUT ROWID;
    CREATE TABLE weapons (account INTEGER NOT NULL REFERENCES accounts, weapon INTEGER NOT NULL,
        shots INTEGER NOT NULL, hits INTEGER NOT NULL, kills INTEGER NOT NULL, headshots INTEGER NOT NULL,
        PRIMARY KEY (account, weapon)) WITHOUT ROWID;
    CREATE TABLE pictures (id TEXT PRIMARY KEY, data BLOB NOT NULL);

    CREATE TABLE items (id INTEGER PRIMARY KEY AUTOINCREMENT, account INTEGER NOT NULL REFERENCES accounts,
        definition INTEGER NOT NULL, state INTEGER NOT NULL);
    CREATE INDEX items_by_account ON items (account);

    -- What `other` is to `account`; a pair has up to two rows.
    CREATE TABLE relations (account INTEGER NOT NULL REFERENCES accounts, other INTEGER NOT NULL REFERENCES accounts,
        relation INTEGER NOT NULL, since INTEGER NOT NULL, PRIMARY KEY (account, other)) WITHOUT ROWID;

    CREATE TABLE messages (id INTEGER PRIMARY KEY AUTOINCREMENT, sender INTEGER NOT NULL REFERENCES accounts,
        receiver INTEGER NOT NULL REFERENCES accounts, text TEXT NOT NULL, time INTEGER NOT NULL,
        is_read INTEGER NOT NULL DEFAULT 0);
    CREATE INDEX messages_by_sender ON messages (sender, receiver);
    CREATE INDEX messages_by_receiver ON messages (receiver, sender);

    CREATE TABLE files (account INTEGER NOT NULL REFERENCES accounts, name TEXT NOT NULL, data BLOB NOT NULL,
        PRIMARY KEY (account, name)) WITHOUT ROWID;
)",
                                 R"(
    -- Keep everything fast when there are many players.
    CREATE INDEX relations_by_age ON relations (since);
    CREATE INDEX sessions_by_age ON sessions (opened);
    CREATE INDEX sessions_by_account ON sessions (account, opened);
    DROP INDEX messages_by_sender;
    DROP INDEX messages_by_receiver;
    CREATE INDEX messages_by_pair ON messages (min(sender, receiver), max(sender, receiver));

    -- The messages between `account` and `partner`, as `account` sees them.
    CREATE TABLE conversations (account INTEGER NOT NULL REFERENCES accounts,
        partner INTEGER NOT NULL REFERENCES accounts,
        latest INTEGER NOT NULL,       -- message
        unread INTEGER NOT NULL,
        has_written INTEGER NOT NULL,  -- whether `account` ever has
        PRIMARY KEY (account, partner)) WITHOUT ROWID;
    INSERT INTO conversations SELECT account, partner, max(id), sum(is_unread), max(has_written) FROM (
        SELECT sender AS account, receiver AS partner, id, 0 AS is_unread, 1 AS has_written FROM messages UNION ALL
        SELECT receiver, sender, id, NOT is_read, 0 FROM messages) GROUP BY account, partner;
    ALTER TABLE messages DROP COLUMN is_read;
)",
                                 R"(
    ALTER TABLE accounts ADD COLUMN play_time INTEGER NOT NULL DEFAULT 0;  -- seconds
)",
                                 R"(
    CREATE TABLE matches (account INTEGER PRIMARY KEY REFERENCES accounts, room TEXT NOT NULL,
        seconds INTEGER NOT NULL, is_rewarded INTEGER NOT NULL, statistics INTEGER NOT NULL,
        experience INTEGER NOT NULL, drops INTEGER NOT NULL, given TEXT NOT NULL, next_rewards INTEGER NOT NULL);
)"};
constexpr int Version = std::size(Steps);

std::unique_ptr<Database> Open(const std::filesystem::path& file) {
    // Read the whole file first: the check jumps around in it, which takes six times as long from a disk.
    std::ifstream(file, std::ios::binary).ignore(std::numeric_limits<std::streamsize>::max());
    auto database = std::make_unique<Database>(file);
    if (database->Run("PRAGMA quick_check(1)").Text(0) != "ok") {
        throw DatabaseDamagedError("the integrity check failed");
    }
    return database;
}

std::int64_t VersionOf(Database& database) {
    const std::int64_t version = database.Run("PRAGMA user_version").Int(0);
    if (version > Version) throw DatabaseError("the players' store was written by a later version");
    return version;
}

void Upgrade(Database& database, std::int64_t from, std::int64_t to) {
    for (std::int64_t step = from; step < to; ++step) database.RunScript(Steps[step]);
    database.RunScript(("PRAGMA user_version = " + std::to_string(to)).c_str());
}

// --- A damaged store ---

/// Creates a new store from what can be read of a damaged one, and returns what is missing. One damaged page
/// costs the rows on it; several in one table also cost the rows between them.
std::string Rescue(const std::filesystem::path& file, const std::filesystem::path& target) {
    Database damaged(file, true);
    const std::int64_t version = VersionOf(damaged);
    Database database(target);
    database.RunScript("PRAGMA foreign_keys = OFF; BEGIN");
    Upgrade(database, 0, version);

    std::string incomplete;
    for (Rows table = database.Run("SELECT name, sql LIKE '%WITHOUT ROWID%' FROM sqlite_master "
                                   "WHERE type = 'table' AND name NOT LIKE 'sqlite_%'");
         table; table.Next()) {
        const std::string name = table.Text(0);
        // Read rows in their stored order. Tables without a row ID have their first two columns as a key.
        const bool hasKey = table.Int(1) != 0;
        const std::string rows = "SELECT * FROM " + name + " ORDER BY ";
        if (database.Copy(damaged, rows + (hasKey ? "1, 2" : "rowid"), name)) continue;
        database.Copy(damaged, rows + (hasKey ? "1 DESC, 2 DESC" : "rowid DESC"), name);
        incomplete += " " + name;
    }
    Upgrade(database, version, Version);
    // New accounts may get the IDs of lost ones, and must not find what belonged to others. Built-in players
    // are added again, and keep what belonged to them.
    for (Rows key = database.Run("SELECT name, \"from\" FROM sqlite_master, pragma_foreign_key_list(name) "
                                 "WHERE type = 'table'");
         key; key.Next()) {
        const std::string account = key.Text(1);
        database.Run("DELETE FROM " + key.Text(0) + " WHERE " + account + " > ? AND " + account +
                         " NOT IN (SELECT id FROM accounts)",
                     LastBuiltInPlayer);
    }
    // The IDs of lost messages are reused as well. A conversation whose latest message had such an ID would
    // show what others write.
    database.RunScript(R"(
        DELETE FROM conversations WHERE latest NOT IN (SELECT id FROM messages);
        INSERT OR IGNORE INTO conversations SELECT account, partner, max(id), 0, max(has_written) FROM (
            SELECT sender AS account, receiver AS partner, id, 1 AS has_written FROM messages UNION ALL
            SELECT receiver, sender, id, 0 FROM messages) GROUP BY account, partner;
        COMMIT;)");
    return incomplete.empty() ? "Everything could be read" : "Some rows are missing from:" + incomplete;
}

/// SQLite keeps more files next to the store.
constexpr const char* Suffixes[] = {"", "-wal", "-shm"};

void Move(const std::filesystem::path& from, const std::filesystem::path& to) {
    for (const char* const suffix : Suffixes) {
        const std::string part = from.string() + suffix;
        if (std::filesystem::exists(part)) std::filesystem::rename(part, to.string() + suffix);
    }
}

void Remove(const std::filesystem::path& file) {
    for (const char* const suffix : Suffixes) std::filesystem::remove(file.string() + suffix);
}

/// Where the new store is created.
std::filesystem::path Rescued(const std::filesystem::path& file) {
    return file.string() + ".rescued";
}

/// Keeps the damaged store under another name, and puts a new one with what can be read in its place.
void Replace(const std::filesystem::path& file, const std::string& reason) {
    Remove(Rescued(file));
    std::string result = "Nothing could be read";
    try {
        result = Rescue(file, Rescued(file));
    } catch (const DatabaseDamagedError&) {  // not even the list of tables
    }
    std::filesystem::path aside;
    for (int number = 1; aside.empty() || std::filesystem::exists(aside); ++number) {
        aside = file.string() + ".damaged" + std::to_string(number);
    }
    Move(file, aside);
    Move(Rescued(file), file);
    Engine::Journal::Error("the players' store was damaged (" + reason + ") and is kept as " +
                           aside.string() + "; a new one was created. " + result);
}

/// Completes `Replace` if the process ended after the damaged store was moved away and before the new one was
/// in its place. Returns false if there was nothing to complete.
bool FinishReplacing(const std::filesystem::path& file) {
    if (std::filesystem::exists(file) || !std::filesystem::exists(Rescued(file))) return false;
    Remove(file);  // the damaged store's log, which would be applied to the new one
    Move(Rescued(file), file);
    Engine::Journal::Error("the players' store was damaged; a new one was created from what could be read");
    return true;
}

}  // namespace

Store::Store(const std::filesystem::path& file, const std::filesystem::path& pictures) {
    if (sodium_init() < 0) throw Engine::InvalidOperationError("the system provides no random numbers");
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    bool isNew = FinishReplacing(file);
    try {
        _database = Open(file);
    } catch (const DatabaseDamagedError& error) {
        Replace(file, error.Message());
        _database = Open(file);
        isNew = true;
    } catch (const DatabaseError& error) {
        throw DatabaseError("the players' store " + file.string() + " cannot be used: " + error.Message());
    }

    const std::int64_t version = VersionOf(*_database);
    isNew = isNew || version == 0;
    if (version == Version && !isNew) return;
    Transaction change(*this);
    Upgrade(*_database, version, Version);
    if (isNew) AddBuiltInPlayers(*this, pictures);
    change.Commit();
}

void Store::Flush() {
    const std::int64_t wanted = _stored;
    const std::lock_guard lock(_flushing);
    if (_flushed >= wanted) return;  // another thread has done it in the meantime
    const std::int64_t covered = _stored;
    _database->Flush();
    _flushed = covered;
}

bool Store::TakeSpace(const std::string& network, size_t bytes) {
    constexpr size_t overhead = 100;  // of a short message
    const std::lock_guard lock(_mutex);
    return network.empty() || _space.Take(network, Engine::SteadyTime(), double(bytes + overhead));
}

Transaction::Transaction(Store& store) : _store(store), _lock(store._mutex) {
    if (_store._depth == 0) {
        _store._database->Run("BEGIN IMMEDIATE");
        _store._isUndone = false;
        _store._changes.clear();
    }
    ++_store._depth;
}

void Transaction::Commit() {
    if (_store._isUndone) throw Engine::InvalidOperationError("a part of this transaction was not committed");
    if (_store._depth == 1) {
        _store._database->Run("COMMIT");
        ++_store._stored;
        _isCommitted = true;
        --_store._depth;
        const std::vector<Change> changes = std::move(_store._changes);
        for (const Change& change : changes) {
            Engine::Guard("a change of the store", [&] { _store.Changed.Raise(change); });
        }
    } else {
        _isCommitted = true;
        --_store._depth;
    }
}

Transaction::~Transaction() {
    if (_isCommitted) return;
    _store._isUndone = true;
    if (--_store._depth > 0 || !_store._database->IsInTransaction()) return;
    Engine::Guard("undoing a change of the store", [&] { _store._database->Run("ROLLBACK"); });
}

std::unique_lock<std::recursive_mutex> StoreTable::Lock() const {
    return std::unique_lock(_store._mutex);
}

Database& StoreTable::GetDatabase() const {
    return *_store._database;
}

void StoreTable::RecordChange(const Change& change) const {
    _store._changes.push_back(change);
}

}  // namespace Servers
