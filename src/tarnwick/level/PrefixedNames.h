#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/runtime/Enum.h"
#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick {

/// How levels name the members of an enumeration: "Surface/Wood" as a tag, "ColliderWood" as a node.
template <class Enum>
class PrefixedNames {
  public:
    constexpr explicit PrefixedNames(std::string_view prefix) : _prefix(prefix) {}

    std::string Of(Enum member) const { return std::string(_prefix) + Engine::EnumName(member); }
    /// Returns nullopt for other names.
    std::optional<Enum> Find(std::string_view name) const {
        if (!name.starts_with(_prefix)) return std::nullopt;
        const auto* const member = EnumTableOf(Enum{}).Find(name.substr(_prefix.size()), false);
        return member ? std::optional(Enum(member->number)) : std::nullopt;
    }
    /// Returns Unknown for other names, and logs an error.
    Enum Read(std::string_view name) const {
        if (const auto member = Find(name)) return *member;
        Log::Of<Enum>().Error("unknown name: '" + std::string(name) + "'");
        return Enum::Unknown;
    }

  private:
    std::string_view _prefix;
};

}  // namespace Vornhelm::Tarnwick
