#pragma once

#include <functional>
#include <optional>

#include "realtime/Table.h"

namespace Realtime {

/// The properties that a room is created with. Only the match's state changes later.
namespace PropertyKeys {
// Searches can query these. A room lists them for the lobby in this order.
inline constexpr const char* Mode = "mode";
inline constexpr const char* Level = "level";
inline constexpr const char* State = "state";
inline constexpr const char* Sandbox = "sandbox";

inline constexpr const char* Region = "region";
inline constexpr const char* Access = "access";
inline constexpr const char* Session = "session";
}  // namespace PropertyKeys

/// Selects the rooms that a random join may enter, by the properties that a room lists for the lobby.
struct LobbyFilter {
    std::string mode{};
    /// The highest state of a match that can still be joined.
    std::int32_t maxState = 0;
    /// The lowest state; 0 includes matches that nobody has started yet.
    std::int32_t minState = 0;
    /// Any of these levels; empty for all.
    Texts levels{};
    std::optional<std::int32_t> sandbox{};

    bool operator==(const LobbyFilter&) const = default;

    /// Returns "mode = 'x' AND state <= 19 AND state >= 1 AND level IN ('a','b') AND sandbox = 1"; the last
    /// three parts are optional.
    std::string ToText() const;
    /// Returns nullopt for a text that `ToText` could not have written.
    static std::optional<LobbyFilter> Parse(std::string_view text);

    /// `property` returns the value of a listed property, or null if it is absent.
    bool Matches(const std::function<Value(const char* key)>& property) const;
};

}  // namespace Realtime
