#pragma once

#include <string>

namespace Engine {

/// A new random identifier that nobody can guess: 36 characters in lower case, in groups of 8-4-4-4-12.
std::string NewGuid();

}  // namespace Engine
