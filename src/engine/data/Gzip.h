#pragma once

#include <cstddef>

#include "engine/runtime/Bytes.h"

namespace Engine {

Bytes Gzip(ByteView bytes);

/// Raises ArgumentError when the bytes are no whole gzip file, or when they would unpack to more than the
/// limit: a small file can hold gigabytes.
Bytes Gunzip(ByteView packed, std::size_t mostBytes = 64 << 20);

}  // namespace Engine
