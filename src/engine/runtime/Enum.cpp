#include "engine/runtime/Enum.h"

#include <algorithm>

namespace Engine {

EnumTable::EnumTable(std::string_view names, std::initializer_list<Value> values) {
    _members.reserve(values.size());
    for (const Value& value : values) {
        const std::size_t end = std::min(names.find(','), names.size());
        _members.push_back({Trim(names.substr(0, end)), value.number});
        names.remove_prefix(std::min(end + 1, names.size()));
    }
}

std::string EnumTable::NameOf(std::int64_t number) const {
    // Most enumerations count from 0, so a member's index is its number.
    if (number >= 0 && static_cast<std::size_t>(number) < _members.size() &&
        _members[number].number == number) {
        return std::string(_members[number].name);
    }
    const auto found = std::ranges::find(_members, number, &Member::number);
    return found == _members.end() ? ToText(number) : std::string(found->name);
}

const EnumTable::Member* EnumTable::Find(std::string_view name, bool ignoreCase) const {
    const auto found = std::ranges::find_if(_members, [&](const Member& member) {
        return member.name == name || (ignoreCase && ToLower(member.name) == ToLower(name));
    });
    return found == _members.end() ? nullptr : &*found;
}

}  // namespace Engine
