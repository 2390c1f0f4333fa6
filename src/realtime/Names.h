#pragma once

#include <string>
#include <string_view>

namespace Realtime {

/// Whether the name has 1 to 128 printable characters, none of them `%`, `;` or `#`.
bool IsRoomName(std::string_view name);

/// Removes control characters such as line breaks, then cuts the name to 32 characters.
std::string CutNickName(std::string_view name);

}  // namespace Realtime
