#pragma once

#include <map>
#include <optional>
#include <string>

#include "servers/store/StoreTable.h"

namespace Servers {

/// Files that the game stores for a player, by name.
class FileTable : public StoreTable {
  public:
    static constexpr int FilesPerAccount = 16;
    static constexpr size_t LargestFile = 64 << 10;

    explicit FileTable(Store& store) : StoreTable(store) {}

    std::map<std::string, Engine::Bytes> Of(AccountId account) const;
    /// Replaces any file of that name. Returns false if the file is too large or one too many, or if its name
    /// is empty or longer than 256 bytes.
    bool Write(AccountId account, const std::string& name, const Engine::Bytes& data);
};

}  // namespace Servers
