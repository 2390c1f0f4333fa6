#include "realtime/Names.h"

#include "engine/runtime/Text.h"
#include "realtime/Limits.h"

namespace Realtime {

bool IsRoomName(std::string_view name) {
    if (name.empty() || !Engine::IsUtf8(name)) return false;
    size_t length = 0;
    while (!name.empty()) {
        const char32_t c = Engine::TakeCharacter(name);
        if (Engine::IsControl(c) || c == '%' || c == ';' || c == '#' || ++length > MaxRoomNameLength)
            return false;
    }
    return true;
}

std::string CutNickName(std::string_view name) {
    std::string kept;
    for (size_t length = 0; length < MaxNickNameLength && !name.empty();) {
        const std::string_view before = name;
        if (Engine::IsControl(Engine::TakeCharacter(name))) continue;
        kept += before.substr(0, before.size() - name.size());
        ++length;
    }
    return kept;
}

}  // namespace Realtime
