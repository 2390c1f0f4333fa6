#pragma once

#include <cstddef>

#include "engine/runtime/Bytes.h"

namespace Engine {

Bytes Gzip(ByteView bytes);

/// Throws ArgumentError if the data is not a complete gzip file, or if it would unpack to more than the
/// limit: a small file can contain gigabytes.
Bytes Gunzip(ByteView packed, std::size_t maxBytes = 64 << 20);

}  // namespace Engine
