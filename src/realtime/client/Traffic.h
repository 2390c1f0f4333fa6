#pragma once

#include <cstdint>

namespace Realtime {

/// The data exchanged between this process's clients and the room service, with IP and UDP headers.
struct Traffic {
    std::uint64_t bytes = 0, datagrams = 0;

    static Traffic SoFar();
};

}  // namespace Realtime
