#pragma once

#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Numbers.h"

namespace Engine {

/// Red, green, blue and opacity, 0 to 1 each. A colour made from three numbers is opaque; the default is all
/// 0.
struct Color {
    float r = 0, g = 0, b = 0, a = 0;

    static const Color White, Black, Clear;

    constexpr Color() = default;
    constexpr Color(float red, float green, float blue, float alpha = 1)
        : r(red), g(green), b(blue), a(alpha) {}

    constexpr bool operator==(const Color&) const = default;
    friend constexpr Color operator*(const Color& c, const Color& d) {
        return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a};
    }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    static constexpr Color Lerp(const Color& from, const Color& to, float factor) {
        return {Engine::Lerp(from.r, to.r, factor), Engine::Lerp(from.g, to.g, factor),
                Engine::Lerp(from.b, to.b, factor), Engine::Lerp(from.a, to.a, factor)};
    }

    /// Parses an HTML colour: "#rgb", "#rgba", "#rrggbb", "#rrggbbaa" or one of HTML's 16 basic colour names.
    static std::optional<Color> TryParse(std::string_view html);
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

/// Returns the colour as in HTML: "#3b9110", with two more digits unless it is opaque.
std::string ToText(const Color& value);
std::ostream& operator<<(std::ostream& out, const Color& value);

}  // namespace Engine
