#pragma once

#include <string_view>

namespace Realtime {

/// Logs what a client has done wrong. Clients can misbehave any number of times, and a line for each would
/// fill the disk that the players' store needs. So after the first hundred lines, only one is logged every
/// ten seconds, for all clients together. Thread-safe.
void LogViolation(std::string_view text);

}  // namespace Realtime
