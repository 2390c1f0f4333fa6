#pragma once

#include <array>
#include <cstdint>

namespace Vornhelm::Tarnwick {

/// Tags by which hit casts distinguish colliders.
struct TriggerTags {
    /// The tag and the name of the object with the capsule by which shots find a player. Its parent is the
    /// player's object.
    static constexpr const char* PlayerTrigger = "PlayerTrigger";
};

struct ReservedCodes {
    static constexpr std::array<uint8_t, 3> All{255, 254, 253};
};

}  // namespace Vornhelm::Tarnwick
