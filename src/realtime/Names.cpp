#include "realtime/Names.h"

#include "engine/runtime/Text.h"
#include "realtime/Limits.h"

namespace Realtime {

bool IsRoomName(std::string_view name) {
    if (name.empty() || !Engine::IsUtf8(name)) return false;
    size_t length = 0;
    while (!name.empty()) {
        const char32_t c = Engine::TakeCharacter(name);
        const bool isControl = c < 0x20 || (c >= 0x7f && c < 0xa0);
        if (isControl || c == '%' || c == ';' || c == '#' || ++length > MaxRoomNameLength) return false;
    }
    return true;
}

std::string CutNickName(std::string_view name) {
    std::string_view rest = name;
    for (size_t i = 0; i < MaxNickNameLength && !rest.empty(); ++i) Engine::TakeCharacter(rest);
    return std::string(name.substr(0, name.size() - rest.size()));
}

}  // namespace Realtime
