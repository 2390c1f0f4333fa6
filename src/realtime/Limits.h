#pragma once

#include <cstddef>
#include <cstdint>

/// What client layer and server agree on. Times are in ms.
namespace Realtime {

enum class Channel : std::uint8_t {
    Ordered = 0,  // everything arrives, in order
    Loose = 1,    // may get lost or overtaken
};

inline constexpr std::uint16_t DefaultPort = 5055;

inline constexpr int KeepAliveInterval = 1000;
/// Without a sign of life for this long, either side counts the other as lost.
inline constexpr int SilenceLimit = 8000;
/// A request without an answer for this long means a broken connection.
inline constexpr int AnswerLimit = 5000;

/// View ids: actor number × 1000 + n, room objects n alone; n is 1 to 999.
inline constexpr std::int32_t MaxViewIds = 1000;

inline constexpr size_t MaxMessageSize = 1 << 20;
inline constexpr size_t MaxArgumentsSize = 32 << 10;
inline constexpr size_t MaxStreamSize = 8 << 10;
inline constexpr size_t MaxPlayerTableSize = 32 << 10;
inline constexpr size_t MaxRoomTableSize = 1 << 20;
inline constexpr size_t MaxRoomNameLength = 128;
inline constexpr size_t MaxNickNameLength = 32;
inline constexpr int MaxViewsPerPlayer = 32;
/// Reliable messages of one client: so many a second, and so many at once after a pause.
inline constexpr int MaxMessageRate = 200;
inline constexpr int MaxMessageBurst = 400;
/// Stream items of one client a second; the rest is dropped.
inline constexpr int MaxStreamRate = 60;

}  // namespace Realtime
