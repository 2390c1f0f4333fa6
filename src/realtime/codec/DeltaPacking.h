#pragma once

#include "engine/runtime/Bytes.h"

/// Packs bytes that resemble others which both sides know.
///
/// Designed for snapshots: most bytes are the same as the known ones, and the rest are 32-bit numbers that
/// are close to the number at the same place there, or to the numbers before them. Only the unpredictable
/// digits remain, about half of what a general-purpose method leaves.
namespace Realtime {

Engine::Bytes PackDelta(Engine::ByteView known, Engine::ByteView bytes);

/// Throws OutOfRangeError if the packed bytes are invalid with these known ones, or would yield more than
/// `maxBytes` bytes. The time that it takes is limited by the sizes of the packed bytes and the result,
/// whoever has packed them. There is no checksum.
Engine::Bytes UnpackDelta(Engine::ByteView known, Engine::ByteView packed, size_t maxBytes);

}  // namespace Realtime
