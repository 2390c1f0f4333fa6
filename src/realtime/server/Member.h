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

/// Server time in ms, without the wrap-around of the time stamps.
using Milliseconds = std::uint64_t;

/// Somebody who has a place in a room.
struct Member {
    explicit Member(Milliseconds now) : allowance(now) {}

    std::int32_t actorNumber = 0;
    std::string userId, nickName;
    std::optional<Places::Seat> seat;
    std::string network;  // where he comes from
    EncodedTable properties;
    std::optional<ConnectionId> connection;  // none while the player is away
    bool packsStreams = false;
    Milliseconds enteredAt = 0;  // later for each absence, see Stay
    Milliseconds awaySince = 0;
    Milliseconds firstAwayAt = 0;            // 0: he has not been away yet
    bool isLoose = false;                    // see Admissions::FindBriefVisitors
    Milliseconds heardAt = 0;                // when he has last said something to the room, or returned
    std::optional<Milliseconds> readySince;  // to lead the match; none while he loads it
    bool isSubstitute = false;               // he has led it in place of a silent master
    std::uint64_t secret = 0;
    std::bitset<256> groups;
    std::uint32_t lastMessage = 0;
    Allowance allowance;
    /// Bytes that he is told when his changes are refused. What goes beyond that he shares with his network.
    Engine::RateLimit corrections{1 << 10, 16 << 10};

    /// How long he has been here in all.
    Milliseconds Stay(Milliseconds now) const { return (connection ? now : awaySince) - enteredAt; }
    /// He is connected, but says nothing, and cannot be loading the match any more.
    bool IsSilent(Milliseconds now) const { return connection && now - heardAt >= LongestLoading; }
};

/// In the order of joining.
using Members = std::vector<std::unique_ptr<Member>>;

}  // namespace Realtime
