#pragma once

#include <mutex>
#include <string_view>

#include "servers/store/Change.h"
#include "servers/store/Database.h"

namespace Servers {

class Store;

/// Base of the store's tables.
class StoreTable {
  protected:
    explicit StoreTable(Store& store) : _store(store) {}

    /// Locks the store for reading. To write, open a Transaction instead.
    std::unique_lock<std::recursive_mutex> Lock() const;
    template <class... Values>
    Rows Run(std::string_view sql, const Values&... values) const {
        return GetDatabase().Run(sql, values...);
    }
    Database& GetDatabase() const;
    /// Records a change that is announced once it is stored.
    void RecordChange(const Change& change) const;

    Store& _store;
};

}  // namespace Servers
