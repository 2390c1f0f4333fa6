#pragma once

#include <string>
#include <string_view>

namespace Realtime {

/// Whether the name has 1 to 128 printable characters, none of them `%`, `;` or `#`.
bool IsRoomName(std::string_view name);

/// Returns the first 32 characters, without control characters such as line breaks.
std::string CutNickName(std::string_view name);

}  // namespace Realtime
