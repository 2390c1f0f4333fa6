#pragma once

#include <string_view>

namespace Realtime {

/// Writes into the journal what a client has done wrong. Clients can do so any number of times, and a line
/// for each would fill the disk, which the players' store needs, too. So after the first hundred lines, there
/// is only one every ten seconds, for all clients together. Thread-safe.
void Complain(std::string_view text);

}  // namespace Realtime
