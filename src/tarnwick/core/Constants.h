#pragma once

#include <array>
#include <cstdint>

namespace Vornhelm::Tarnwick {

/// Tags by which hit casts tell colliders apart.
struct TriggerTags {
    /// Of the object, and its name, by whose capsule shots find a player. Its parent is the player's object.
    static constexpr const char* PlayerTrigger = "PlayerTrigger";
};

struct ReservedCodes {
    static constexpr std::array<uint8_t, 3> All{255, 254, 253};
};

}  // namespace Vornhelm::Tarnwick
