#pragma once

#include <optional>
#include <string>

#include "servers/store/StoreTable.h"

namespace Servers {

/// The latest match of a player, and what it still gives him.
struct LatestMatch {
    std::string room;  // region%room
    int seconds = 0;   // that he has played in it
    bool isRewarded = false;
    int statistics = 0, experience = 0, drops = 0;  // how often he may still ask for them
    std::string given;                              // drops by their numbers, as JSON
    std::int64_t nextRewards = 0;                   // for another match; in ms since 1970
};

/// Who was without a connection asks for his rewards later, also after a restart of the services.
class MatchTable : public StoreTable {
  public:
    explicit MatchTable(Store& store) : StoreTable(store) {}

    std::optional<LatestMatch> Find(AccountId account) const;
    void Set(AccountId account, const LatestMatch& match);
};

}  // namespace Servers
