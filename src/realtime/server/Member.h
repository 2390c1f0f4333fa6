#pragma once

#include <bitset>
#include <memory>
#include <optional>
#include <vector>

#include "realtime/Times.h"
#include "realtime/server/Allowance.h"
#include "realtime/server/EncodedTable.h"
#include "realtime/server/Outlet.h"
#include "realtime/server/Places.h"

namespace Realtime {

/// Server time in ms, without the wrap-around of the timestamps.
using Milliseconds = std::uint64_t;

/// A player who has a place in a room.
struct Member {
    explicit Member(Milliseconds now) : allowance(now) {}

    std::int32_t actorNumber = 0;
    std::string userId, nickName;
    std::optional<Places::Seat> seat;
    std::string network;  // see NetworkOf
    EncodedTable properties;
    std::optional<ConnectionId> connection;  // none while the player is disconnected
    bool packsStreams = false;
    Milliseconds enteredAt = 0;  // moved forward by each absence, see TimeInRoom
    Milliseconds awaySince = 0;
    Milliseconds firstAwayAt = 0;            // 0 if they have not been disconnected yet
    bool isLoose = false;                    // see Admissions::LoosePlaces
    Milliseconds heardAt = 0;                // when they last sent a reliable message, entered or returned
    std::optional<Milliseconds> readySince;  // when they finished loading the match; none until then
    bool isSubstitute = false;               // they have replaced a silent master
    std::uint64_t secret = 0;
    std::bitset<256> groups;
    std::uint32_t lastMessage = 0;
    Allowance allowance;
    /// Limits the bytes sent to this player to correct refused changes. Beyond that, the player shares a
    /// limit with their network.
    Engine::RateLimit corrections{1 << 10, 16 << 10};

    /// Returns how long the player has been present in total.
    Milliseconds TimeInRoom(Milliseconds now) const { return (connection ? now : awaySince) - enteredAt; }
    /// Whether the player is connected but silent, for too long to be still loading the match.
    bool IsSilent(Milliseconds now) const { return connection && now - heardAt >= MaxLoadingTime; }
};

/// In the order of joining.
using Members = std::vector<std::unique_ptr<Member>>;

}  // namespace Realtime
