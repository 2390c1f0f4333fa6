#include "servers/store/FileTable.h"

#include "servers/store/Store.h"

namespace Servers {

std::map<std::string, Engine::Bytes> FileTable::Of(AccountId account) const {
    const auto lock = Lock();
    std::map<std::string, Engine::Bytes> files;
    for (Rows row = Run("SELECT name, data FROM files WHERE account = ?", account); row; row.Next()) {
        files[row.Text(0)] = row.Blob(1);
    }
    return files;
}

bool FileTable::Write(AccountId account, const std::string& name, const Engine::Bytes& data) {
    if (name.empty() || name.size() > 256 || data.size() > LargestFile) return false;
    Transaction change(_store);
    const auto others =
        Run("SELECT count(*) FROM files WHERE account = ? AND name <> ?", account, name).Int(0);
    const bool hasPlace = others < FilesPerAccount;
    if (hasPlace) Run("INSERT OR REPLACE INTO files VALUES (?, ?, ?)", account, name, data);
    change.Commit();
    return hasPlace;
}

}  // namespace Servers
