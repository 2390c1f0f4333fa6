#pragma once

#include <cstdint>
#include <string>

/// Every message on the backend connection is a frame: its length in four bytes, the most significant first,
/// and that many bytes of payload. A payload of fewer than two bytes is a heartbeat.

namespace Vornhelm::RpcSupport {

inline constexpr int FrameHeaderSize = 4;
inline constexpr int SmallestMessage = 2;

inline std::string FrameBytes(const std::string& payload) {
    const auto size = std::uint32_t(payload.size());
    std::string frame;
    frame.reserve(FrameHeaderSize + payload.size());
    for (int shift = 24; shift >= 0; shift -= 8) frame += char(size >> shift);
    return frame += payload;
}

/// Returns the announced length. The peer may have written anything, so it can be negative or far too large.
inline std::int32_t FrameLength(const char* header) {
    std::uint32_t length = 0;
    for (int i = 0; i < FrameHeaderSize; ++i) length = length << 8 | std::uint8_t(header[i]);
    return std::int32_t(length);
}

}  // namespace Vornhelm::RpcSupport
