#pragma once

#include <string>

namespace Engine {

/// Returns a new random identifier that cannot be guessed: lower-case hexadecimal digits as 8-4-4-4-12.
std::string NewGuid();

}  // namespace Engine
