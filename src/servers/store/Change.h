#pragma once

#include <cstdint>

#include "servers/store/Item.h"

namespace Servers {

/// Names an account everywhere; written in decimal it is the player's id.
using AccountId = std::int64_t;

/// What has changed, for the service that tells the players concerned.
struct Change {
    enum class Kind {
        Name,
        Avatar,
        Experience,
        Counters,  // matches, weapons and so on
        Balance,   // of either currency
        Item,      // `item` is new or has another state
        ItemGone,  // `item` as it last was
        Relation,  // to `other`; the other side is told by a change of its own
        Message,   // a new message from `other`
        Read,      // messages from `other` have been read
    };
    Kind kind;
    AccountId account;
    AccountId other = 0;
    Item item = {};
};

}  // namespace Servers
