#pragma once

#include <cstddef>
#include <cstdint>

/// What client layer and server agree on; see also Times.h.
namespace Realtime {

enum class Channel : std::uint8_t {
    Ordered = 0,  // everything arrives, in order
    Loose = 1,    // may get lost or overtaken
};

inline constexpr std::uint16_t DefaultPort = 5055;

/// View ids: actor number × 1000 + n, room objects n alone; n is 1 to 999.
inline constexpr std::int32_t MaxViewIds = 1000;

inline constexpr size_t MaxArgumentsSize = 32 << 10;
inline constexpr size_t MaxStreamSize = 8 << 10;
inline constexpr size_t MaxPlayerTableSize = 32 << 10;
inline constexpr size_t MaxRoomTableSize = 1 << 20;
inline constexpr size_t MaxRoomNameLength = 128;
inline constexpr size_t MaxNickNameLength = 32;
inline constexpr int MaxViewsPerPlayer = 32;

// What one client may say. All others have to hear it, over connections that are no better than his own.

/// Reliable messages: so many a second, and so many at once after a pause.
inline constexpr int MaxMessageRate = 200;
inline constexpr int MaxMessageBurst = 400;
/// The same in bytes. Who has just come into a room has saved up little: the next visit brings no more.
inline constexpr int MaxByteRate = 16 << 10;
inline constexpr int MaxByteBurst = 400 << 10;
inline constexpr int FirstBytes = 40 << 10;
/// Nothing longer could ever be sent.
inline constexpr size_t MaxMessageSize = MaxByteBurst;
/// The client layer keeps to this part of the limits: messages bunch up on the way.
inline constexpr double ClientShare = 0.9;
/// Stream items a second, and their bytes; the rest is dropped.
inline constexpr int MaxStreamRate = 60;
inline constexpr int MaxStreamByteRate = 64 << 10;
/// Calls on the objects of others are worthless when the server gets them so late, in ms: nobody shall be hit
/// long after the shot.
inline constexpr int MaxCallDelay = 1000;

}  // namespace Realtime
