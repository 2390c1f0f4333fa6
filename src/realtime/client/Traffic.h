#pragma once

#include <cstdint>

namespace Realtime {

/// What has travelled between this process's clients and rooms, both ways, with all that a phone pays for.
struct Traffic {
    std::uint64_t bytes = 0, datagrams = 0;

    static Traffic SoFar();
};

}  // namespace Realtime
