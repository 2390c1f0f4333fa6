#pragma once

#include <cstdint>

namespace Realtime {

/// The data sent between this process's clients and rooms, in both directions, with all overhead that a phone
/// pays for.
struct Traffic {
    std::uint64_t bytes = 0, datagrams = 0;

    static Traffic SoFar();
};

}  // namespace Realtime
