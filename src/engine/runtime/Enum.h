#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/runtime/Text.h"

/// Makes the names of an enumeration's members available at run time. Put it after the enumeration, in the
/// same namespace:
///
///     enum class Team : std::uint8_t { None, Tr, Ct };
///     ENUM_NAMES(Team, None, Tr, Ct)
///
/// For an enumeration declared in a class, it goes after the class: ENUM_NAMES(Door::State, Open, Shut).
#define ENUM_NAMES(Type, ...)                                                             \
    [[maybe_unused]] inline const ::Engine::EnumTable& EnumTableOf(Type) {                \
        using enum Type;                                                                  \
        static const auto& table = *new ::Engine::EnumTable(#__VA_ARGS__, {__VA_ARGS__}); \
        return table;                                                                     \
    }

namespace Engine {

/// The members of an enumeration, in the order in which ENUM_NAMES or ENUM_MEMBERS lists them.
class EnumTable {
  public:
    struct Value {
        std::int64_t number;
        template <class E>
        constexpr Value(E value) : number(static_cast<std::int64_t>(value)) {}
    };
    struct Member {
        std::string_view name;
        std::int64_t number;
    };

    /// Names are separated by commas.
    EnumTable(std::string_view names, std::initializer_list<Value> values);

    const std::vector<Member>& Members() const { return _members; }
    /// Returns the name of a member with this number, or else the number as text.
    std::string NameOf(std::int64_t number) const;
    /// Returns the member with this name, or null.
    const Member* Find(std::string_view name, bool ignoreCase) const;

  private:
    std::vector<Member> _members;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) { EnumTableOf(value); };

/// Returns the name of a member, or the number of a value without one. ToText and Format do the same.
template <NamedEnum E>
std::string EnumName(E value) {
    return EnumTableOf(value).NameOf(static_cast<std::int64_t>(value));
}

/// Reads what EnumName writes: a name, or a number that the enumeration can hold.
template <NamedEnum E>
std::optional<E> TryParseEnum(std::string_view text, bool ignoreCase = false) {
    if (const auto* member = EnumTableOf(E{}).Find(text, ignoreCase)) return static_cast<E>(member->number);
    if (const auto number = TryParse<std::underlying_type_t<E>>(text)) return static_cast<E>(*number);
    return std::nullopt;
}

/// Returns all named values, in order.
template <NamedEnum E>
std::vector<E> EnumValues() {
    std::vector<E> values;
    for (const auto& member : EnumTableOf(E{}).Members()) values.push_back(static_cast<E>(member.number));
    return values;
}

}  // namespace Engine
