#pragma once

#include <algorithm>
#include <array>
#include <utility>

#include "engine/runtime/Enum.h"

/// Does the same as ENUM_NAMES without listing the members again. Their numbers must be between 0 and 255:
///
///     enum class Fuel : std::uint8_t { Wood = 3, Coal = 7 };
///     ENUM_MEMBERS(Fuel)
///
/// The members are listed in the order of their numbers.
#define ENUM_MEMBERS(Type)                                                                      \
    [[maybe_unused]] inline const ::Engine::EnumTable& EnumTableOf(Type) {                      \
        static const auto& table = *new ::Engine::EnumTable(::Engine::FindEnumMembers<Type>()); \
        return table;                                                                           \
    }

namespace Engine {

/// Returns the compiler's name for a value; empty for a number without a member. __PRETTY_FUNCTION__ ends
/// with "Value = Garage::Fuel::Wood]" or with "Value = (Garage::Fuel)4]".
template <auto Value>
constexpr std::string_view CompiledNameOf() {
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_suffix(1);
    name.remove_prefix(name.rfind(' ') + 1);
    return name[0] == '(' ? std::string_view() : name.substr(name.rfind(':') + 1);
}

template <class E>
EnumTable FindEnumMembers() {
    constexpr auto nameAll = []<std::size_t... N>(std::index_sequence<N...>) {
        return std::array{CompiledNameOf<static_cast<E>(N)>()...};
    };
    static constexpr auto names = nameAll(std::make_index_sequence<256>());
    static constexpr auto numbers = [] {
        std::array<std::size_t, 256 - std::ranges::count(names, std::string_view())> found{};
        for (std::size_t number = 0, at = 0; number < names.size(); number++) {
            if (!names[number].empty()) found[at++] = number;
        }
        return found;
    }();
    static std::string& list = *new std::string;  // the table refers to it
    for (const std::size_t number : numbers) list += std::string(names[number]) + ",";
    const auto makeTable = [&]<std::size_t... I>(std::index_sequence<I...>) {
        return EnumTable(list, {static_cast<E>(numbers[I])...});
    };
    return makeTable(std::make_index_sequence<numbers.size()>());
}

}  // namespace Engine
