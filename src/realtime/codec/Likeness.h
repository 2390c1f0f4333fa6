#pragma once

#include "engine/runtime/Bytes.h"

/// Packs bytes that are like others which both sides know.
///
/// Made for snapshots: mostly the same from one to the next, otherwise full of 32-bit numbers, each of which
/// is near the one at its place in the known bytes, or near those before it. What remains are the digits that
/// nobody could have known, about half of what a general method leaves.
namespace Realtime {

Engine::Bytes PackLike(Engine::ByteView known, Engine::ByteView bytes);

/// Raises OutOfRangeError when the packed bytes make no sense with these known ones, or more than so many
/// bytes. Takes no longer than what comes out is long, whoever has packed it. There is no check sum.
Engine::Bytes UnpackLike(Engine::ByteView known, Engine::ByteView packed, size_t mostBytes);

}  // namespace Realtime
