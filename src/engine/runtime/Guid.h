#pragma once

#include <string>

namespace Engine {

/// Returns a new random identifier that cannot be guessed: 36 lower-case characters in groups of 8-4-4-4-12.
std::string NewGuid();

}  // namespace Engine
