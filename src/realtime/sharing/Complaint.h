#pragma once

#include <string_view>

namespace Realtime {

/// Writes into the journal what a client has done wrong. He can do so any number of times, and a line for
/// each would fill the disk that the players' store needs, too. So after the first hundred there is one in
/// ten seconds, whoever it is about. From any thread.
void Complain(std::string_view text);

}  // namespace Realtime
