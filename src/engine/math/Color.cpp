#include "engine/math/Color.h"

#include <ostream>
#include <utility>

#include "engine/runtime/Text.h"

namespace Engine {
namespace {

constexpr std::pair<std::string_view, std::string_view> Names[] = {
    {"aqua", "#0ff"},      {"black", "#000"},    {"blue", "#00f"},  {"fuchsia", "#f0f"},
    {"gray", "#808080"},   {"green", "#008000"}, {"lime", "#0f0"},  {"maroon", "#800000"},
    {"navy", "#000080"},   {"olive", "#808000"}, {"red", "#f00"},   {"purple", "#800080"},
    {"silver", "#c0c0c0"}, {"teal", "#008080"},  {"white", "#fff"}, {"yellow", "#ff0"},
};

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

}  // namespace

std::optional<Color> Color::TryParse(std::string_view html) {
    if (!html.starts_with('#')) {
        const std::string name = ToLower(html);
        for (const auto& [known, digits] : Names) {
            if (name == known) return TryParse(digits);
        }
        return std::nullopt;
    }
    html.remove_prefix(1);
    const bool isShort = html.size() == 3 || html.size() == 4;
    if (!isShort && html.size() != 6 && html.size() != 8) return std::nullopt;
    float parts[4] = {0, 0, 0, 1};
    const std::size_t width = isShort ? 1 : 2;
    for (std::size_t i = 0; i * width < html.size(); ++i) {
        const int high = HexDigit(html[i * width]);
        const int low = HexDigit(html[i * width + width - 1]);
        if (high < 0 || low < 0) return std::nullopt;
        parts[i] = static_cast<float>(high * 16 + low) / 255;
    }
    return Color{parts[0], parts[1], parts[2], parts[3]};
}

std::string ToText(const Color& value) {
    std::string text = "#";
    const float parts[] = {value.r, value.g, value.b, value.a};
    for (const float part : parts) {
        const int byte = ToInt32(Clamp01(part) * 255 + 0.5f);
        text += "0123456789abcdef"[byte / 16];
        text += "0123456789abcdef"[byte % 16];
    }
    if (text.ends_with("ff")) text.resize(7);
    return text;
}
std::ostream& operator<<(std::ostream& out, const Color& value) {
    return out << ToText(value);
}

}  // namespace Engine
