#pragma once

#include <cstdint>
#include <string>

/// Every message on the backend connection is a frame: four bytes of length, the most significant first, and
/// that many bytes of payload. A payload of less than two bytes is a heartbeat.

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

/// The announced length. It is whatever the peer wrote: also negative or far too large.
inline std::int32_t FrameLength(const char* header) {
    std::uint32_t length = 0;
    for (int i = 0; i < FrameHeaderSize; ++i) length = length << 8 | std::uint8_t(header[i]);
    return std::int32_t(length);
}

}  // namespace Vornhelm::RpcSupport
