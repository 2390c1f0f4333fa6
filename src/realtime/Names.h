#pragma once

#include <string>
#include <string_view>

namespace Realtime {

/// 1 to 128 printable characters, none of them `%`, `;` or `#`.
bool IsRoomName(std::string_view name);

/// The first 32 characters, without line breaks and the like.
std::string CutNickName(std::string_view name);

}  // namespace Realtime
