#pragma once

#include <optional>
#include <string>

#include "servers/store/StoreTable.h"

namespace Servers {

/// A player's latest match, and what they can still claim for it.
struct LatestMatch {
    std::string room;  // region%room
    int seconds = 0;   // played in it
    bool isRewarded = false;
    int statistics = 0, experience = 0, drops = 0;  // how often they can still be claimed
    std::string given;                              // the drops given so far, by number, as JSON
    std::int64_t nextRewards = 0;                   // when the next rewards are due; ms since 1970
};

/// The latest match of each player, stored so that players who were disconnected can still claim their
/// rewards after a restart of the services.
class MatchTable : public StoreTable {
  public:
    explicit MatchTable(Store& store) : StoreTable(store) {}

    std::optional<LatestMatch> Find(AccountId account) const;
    void Set(AccountId account, const LatestMatch& match);
};

}  // namespace Servers
