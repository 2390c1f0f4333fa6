#include "servers/store/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>
#include <utility>

namespace Servers {

namespace {

void Check(sqlite3* handle, int result) {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return;
    const std::string message = sqlite3_errmsg(handle);
    if ((result & 0xFF) == SQLITE_CORRUPT || (result & 0xFF) == SQLITE_NOTADB) {
        throw DatabaseDamagedError(message);
    }
    throw DatabaseError(message);
}

}  // namespace

Rows::Rows(sqlite3_stmt* statement, Free& free) : _statement(statement), _free(&free) {}

Rows::Rows(Rows&& other) noexcept
    : _statement(std::exchange(other._statement, nullptr)), _free(other._free), _hasRow(other._hasRow) {}

Rows::~Rows() {
    if (!_statement) return;
    sqlite3_reset(_statement);
    sqlite3_clear_bindings(_statement);
    _free->push_back(_statement);
}

void Rows::Next() {
    const int result = sqlite3_step(_statement);
    Check(sqlite3_db_handle(_statement), result);
    _hasRow = result == SQLITE_ROW;
}

std::int64_t Rows::Int(int column) const {
    return sqlite3_column_int64(_statement, column);
}

std::string Rows::Text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
    return text ? std::string(text, size_t(sqlite3_column_bytes(_statement, column))) : std::string();
}

Engine::Bytes Rows::Blob(int column) const {
    const auto* bytes = static_cast<const std::uint8_t*>(sqlite3_column_blob(_statement, column));
    return Engine::Bytes(bytes, bytes + sqlite3_column_bytes(_statement, column));
}

Database::Database(const std::filesystem::path& file, bool isDamaged) : _log(file.string() + "-wal") {
    // Otherwise, each query that sorts allocates a large block of memory and returns it to the system, which
    // takes several times as long as the query itself.
    static const int isSet = sqlite3_config(SQLITE_CONFIG_PAGECACHE, nullptr, 0, 0);
    static_cast<void>(isSet);
    const int result = sqlite3_open(file.c_str(), &_handle);
    try {
        Check(_handle, result);
        // The file contains accounts and messages. Its log gets the same permissions.
        std::error_code ignored;  // a database in memory has no file
        std::filesystem::permissions(
            file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, ignored);
        sqlite3_busy_timeout(_handle, 5000);
        if (isDamaged) RunScript("PRAGMA writable_schema = ON");  // relaxes the check of the file's length
        // "Normal" does not wait for the disk after each change.
        RunScript("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON;");
    } catch (...) {
        sqlite3_close(_handle);
        throw;
    }
}

Database::~Database() {
    for (auto& [sql, free] : _statements) {
        for (sqlite3_stmt* statement : free) sqlite3_finalize(statement);
    }
    sqlite3_close(_handle);
    if (_logHandle >= 0) close(_logHandle);
}

void Database::Flush() {
    if (_logHandle < 0) {
        _logHandle = open(_log.c_str(), O_RDWR | O_CLOEXEC);
        if (_logHandle < 0 && errno == ENOENT) return;  // in memory
        // The log's name is stored in its folder, which has to be on the disk as well.
        const int folder = open(std::filesystem::path(_log).parent_path().c_str(), O_RDONLY | O_CLOEXEC);
        fsync(folder);
        close(folder);
    }
    if (fdatasync(_logHandle) != 0) {
        throw DatabaseError("cannot write the store to the disk: " + std::generic_category().message(errno));
    }
}

void Database::RunScript(const char* sql) {
    Check(_handle, sqlite3_exec(_handle, sql, nullptr, nullptr, nullptr));
}

bool Database::Copy(Database& from, std::string_view query, const std::string& table) {
    Rows row = from.Prepare(query);
    const int columns = sqlite3_column_count(row._statement);
    std::string insert = "INSERT OR IGNORE INTO " + table + " VALUES (?";
    for (int i = 1; i < columns; ++i) insert += ", ?";
    insert += ")";
    while (true) {
        try {
            row.Next();
        } catch (const DatabaseError&) {
            return false;
        }
        if (!row) return true;
        Rows copy = Prepare(insert);
        for (int i = 0; i < columns; ++i) {
            sqlite3_bind_value(copy._statement, i + 1, sqlite3_column_value(row._statement, i));
        }
        copy.Next();
    }
}

Rows Database::Prepare(std::string_view sql) {
    auto free = _statements.find(sql);
    if (free == _statements.end()) free = _statements.emplace(std::string(sql), Rows::Free()).first;
    if (free->second.empty()) {
        sqlite3_stmt* statement = nullptr;
        Check(_handle, sqlite3_prepare_v3(_handle, sql.data(), int(sql.size()), SQLITE_PREPARE_PERSISTENT,
                                          &statement, nullptr));
        free->second.push_back(statement);
    }
    sqlite3_stmt* statement = free->second.back();
    free->second.pop_back();
    return Rows(statement, free->second);
}

void Database::Bind(sqlite3_stmt* statement, int index, std::int64_t value) {
    sqlite3_bind_int64(statement, index, value);
}
void Database::Bind(sqlite3_stmt* statement, int index, std::string_view value) {
    sqlite3_bind_text64(statement, index, value.data() ? value.data() : "", value.size(), SQLITE_TRANSIENT,
                        SQLITE_UTF8);
}
void Database::Bind(sqlite3_stmt* statement, int index, const Engine::Bytes& value) {
    static const std::uint8_t nothing = 0;
    sqlite3_bind_blob64(statement, index, value.empty() ? &nothing : value.data(), value.size(),
                        SQLITE_TRANSIENT);
}

std::int64_t Database::LastKey() const {
    return sqlite3_last_insert_rowid(_handle);
}
bool Database::IsInTransaction() const {
    return sqlite3_get_autocommit(_handle) == 0;
}
int Database::ChangedRows() const {
    return sqlite3_changes(_handle);
}

}  // namespace Servers
