#pragma once

#include <cstddef>
#include <cstdint>

/// The limits that the client layer and the server agree on; see also Times.h.
namespace Realtime {

enum class Channel : std::uint8_t {
    Ordered = 0,     // everything arrives, in order
    Unreliable = 1,  // may get lost or overtaken
};

inline constexpr std::uint16_t DefaultPort = 5055;

/// View ids are actor number × 1000 + n, or just n for room objects, with n from 1 to 999.
inline constexpr std::int32_t MaxViewIds = 1000;

inline constexpr size_t MaxArgumentsSize = 32 << 10;
inline constexpr size_t MaxStreamSize = 8 << 10;
inline constexpr size_t MaxPlayerTableSize = 32 << 10;
inline constexpr size_t MaxRoomTableSize = 1 << 20;
inline constexpr size_t MaxRoomNameLength = 128;
inline constexpr size_t MaxNickNameLength = 32;
inline constexpr int MaxViewsPerPlayer = 32;

// Limits for what one client may send. All others have to receive it, over connections that may be no better.

/// Reliable messages per second, and how many may be sent at once after a pause.
inline constexpr int MaxMessageRate = 200;
inline constexpr int MaxMessageBurst = 400;
/// The same in bytes. A player who has just joined has a small allowance, so that rejoining gains nothing.
inline constexpr int MaxByteRate = 16 << 10;
inline constexpr int MaxByteBurst = 400 << 10;
inline constexpr int FirstBytes = 40 << 10;
/// A longer message could never be sent.
inline constexpr size_t MaxMessageSize = MaxByteBurst;
/// The client layer uses only this share of the limits, because messages can bunch up on the way.
inline constexpr double ClientShare = 0.9;
/// Stream items per second, and their bytes. The rest is dropped.
inline constexpr int MaxStreamRate = 60;
inline constexpr int MaxStreamByteRate = 64 << 10;
/// Calls on other players' objects expire if the server receives them this late, in ms: nobody should be hit
/// long after the shot.
inline constexpr int MaxCallDelay = 1000;

}  // namespace Realtime
