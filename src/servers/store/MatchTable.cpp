#include "servers/store/MatchTable.h"

#include "servers/store/Store.h"

namespace Servers {

std::optional<LatestMatch> MatchTable::Find(AccountId account) const {
    const auto lock = Lock();
    const Rows row =
        Run("SELECT room, seconds, is_rewarded, statistics, experience, drops, given, next_rewards "
            "FROM matches WHERE account = ?",
            account);
    if (!row) return std::nullopt;
    return LatestMatch{.room = row.Text(0),
                       .seconds = int(row.Int(1)),
                       .isRewarded = row.Int(2) != 0,
                       .statistics = int(row.Int(3)),
                       .experience = int(row.Int(4)),
                       .drops = int(row.Int(5)),
                       .given = row.Text(6),
                       .nextRewards = row.Int(7)};
}

void MatchTable::Set(AccountId account, const LatestMatch& match) {
    Transaction change(_store);
    Run("INSERT OR REPLACE INTO matches VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)", account, match.room,
        match.seconds, int(match.isRewarded), match.statistics, match.experience, match.drops, match.given,
        match.nextRewards);
    change.Commit();
}

}  // namespace Servers
