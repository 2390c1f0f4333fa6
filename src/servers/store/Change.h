#pragma once

#include <cstdint>

#include "servers/store/Item.h"

namespace Servers {

/// Identifies an account everywhere. Written in decimal, it is the player's ID.
using AccountId = std::int64_t;

/// A change of the store, for the service that tells the players concerned.
struct Change {
    enum class Kind {
        Name,
        Avatar,
        Experience,
        Counters,  // matches, weapons and so on
        Balance,   // of either currency
        Item,      // `item` is new or has changed its state
        ItemGone,  // `item` in its last state
        Relation,  // to `other`; the opposite direction is a separate change
        Message,   // a new message from `other`
        Read,      // messages from `other` have been read
    };
    Kind kind;
    AccountId account;
    AccountId other = 0;
    Item item = {};
};

}  // namespace Servers
