#pragma once

#include <functional>
#include <optional>

#include "realtime/Table.h"

namespace Realtime {

/// The properties that a room is made with. Only the state of its match changes.
namespace PropertyKeys {
// Searches can ask for these; a room lists them for the lobby in this order.
inline constexpr const char* Mode = "mode";
inline constexpr const char* Level = "level";
inline constexpr const char* State = "state";
inline constexpr const char* Sandbox = "sandbox";

inline constexpr const char* Region = "region";
inline constexpr const char* Access = "access";
inline constexpr const char* Session = "session";
}  // namespace PropertyKeys

/// Which rooms a random join may take, over the properties that a room lists for the lobby.
struct LobbyFilter {
    std::string mode{};
    /// The highest state of the match; a match that went further is not joined any more.
    std::int32_t maxState = 0;
    /// The lowest; 0 also takes matches that nobody has begun yet.
    std::int32_t minState = 0;
    /// Any of these; empty for all.
    Texts levels{};
    std::optional<std::int32_t> sandbox{};

    bool operator==(const LobbyFilter&) const = default;

    /// mode = 'x' AND state <= 19 AND state >= 1 AND level IN ('a','b') AND sandbox = 1; the last three parts
    /// may be missing.
    std::string ToText() const;
    /// None for a text that `ToText` could not have written.
    static std::optional<LobbyFilter> Parse(std::string_view text);

    /// `property` gives a listed property's value, null when it is absent.
    bool Matches(const std::function<Value(const char* key)>& property) const;
};

}  // namespace Realtime
