#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Error.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Servers {

class DatabaseError : public Engine::ErrorKind<DatabaseError> {
    using ErrorKind::ErrorKind;
};
/// The file is not a database, or its contents are damaged.
class DatabaseDamagedError : public Engine::ErrorKind<DatabaseDamagedError, DatabaseError> {
    using ErrorKind::ErrorKind;
};

/// The result of one statement, row by row:
///
///     for (Rows row = database.Run("SELECT id, name FROM accounts WHERE coins > ?", 5); row; row.Next())
///         Use(row.Int(0), row.Text(1));
class Rows {
  public:
    Rows(Rows&& other) noexcept;
    ~Rows();

    explicit operator bool() const { return _hasRow; }
    void Next();

    std::int64_t Int(int column) const;
    std::string Text(int column) const;
    Engine::Bytes Blob(int column) const;

  private:
    friend class Database;
    using Free = std::vector<sqlite3_stmt*>;
    Rows(sqlite3_stmt* statement, Free& free);

    sqlite3_stmt* _statement;
    Free* _free;
    bool _hasRow = false;
};

/// One SQLite file. Only one thread at a time may use it; the store's lock ensures that. Changes survive the
/// end of this process, however it ends, and after a Flush even a power failure.
class Database {
  public:
    /// Opens or creates the file. One that is known to be damaged can be read even if its end is missing.
    explicit Database(const std::filesystem::path& file, bool isDamaged = false);
    ~Database();
    Database(const Database&) = delete;

    /// Runs one statement, with a value for each parameter. Changes have been made when it returns.
    template <class... Values>
    Rows Run(std::string_view sql, const Values&... values) {
        Rows rows = Prepare(sql);
        int index = 0;
        (Bind(rows._statement, ++index, values), ...);
        rows.Next();
        return rows;
    }
    /// Runs several statements without values.
    void RunScript(const char* sql);
    /// Copies the rows that a query finds in another database into a table, apart from those that the table
    /// rejects. Returns false if it had to stop at a row that cannot be read.
    bool Copy(Database& from, std::string_view query, const std::string& table);

    /// Takes a few ms, during which another thread can call all functions except this one.
    void Flush();

    /// Returns the key of the last inserted row.
    std::int64_t LastKey() const;
    /// Also false after an error has undone the transaction.
    bool IsInTransaction() const;
    /// Returns how many rows the last statement has changed.
    int ChangedRows() const;

  private:
    Rows Prepare(std::string_view sql);
    static void Bind(sqlite3_stmt* statement, int index, std::int64_t value);
    static void Bind(sqlite3_stmt* statement, int index, std::string_view value);
    static void Bind(sqlite3_stmt* statement, int index, const Engine::Bytes& value);

    const std::string _log;  // the file that receives all changes first
    int _logHandle = -1;
    sqlite3* _handle = nullptr;
    std::map<std::string, Rows::Free, std::less<>> _statements;  // prepared once and reused
};

}  // namespace Servers
