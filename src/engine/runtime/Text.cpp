#include "engine/runtime/Text.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/runtime/Error.h"

namespace Engine {
namespace {

constexpr char32_t Replacement = 0xFFFD;
constexpr std::string_view Spaces = " \t\r\n\v\f";

template <class Number>
std::string Shortest(Number value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    if (value == 0) return "0";
    const Number size = std::abs(value);
    const auto form = size >= Number(1e-5) && size < Number(1e15) ? std::chars_format::fixed
                                                                  : std::chars_format::scientific;
    char text[64];
    return std::string(text, std::to_chars(text, text + sizeof text, value, form).ptr);
}

struct CaseRun {
    char32_t first, last;
    int step, difference;
};
#include "engine/runtime/CaseTable.inc"

char32_t Change(char32_t character, std::span<const CaseRun> runs) {
    const auto run = std::ranges::lower_bound(runs, character, {}, &CaseRun::last);
    if (run == runs.end() || character < run->first || (character - run->first) % run->step != 0)
        return character;
    return character + run->difference;
}

/// Returns the length of the well-formed character at the front, or 0.
std::size_t Decode(std::string_view text, char32_t& character) {
    const auto byte = [&](std::size_t i) -> unsigned { return static_cast<unsigned char>(text[i]); };
    const unsigned lead = byte(0);
    character = lead;
    if (lead < 0x80) return 1;
    const std::size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    if (lead < 0xC2 || lead > 0xF4 || text.size() < length) return 0;
    character = lead & (0x7F >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xC0) != 0x80) return 0;
        character = character << 6 | (byte(i) & 0x3F);
    }
    const bool isTooLong = character < (length == 4 ? 0x10000u : length == 3 ? 0x800u : 0x80u);
    const bool isSurrogate = character >= 0xD800 && character < 0xE000;
    return isTooLong || isSurrogate || character > 0x10FFFF ? 0 : length;
}

template <class ChangeAscii>
std::string ChangeCase(std::string_view text, std::span<const CaseRun> runs, ChangeAscii changeAscii) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        char32_t character;
        const std::size_t length = Decode(text, character);
        if (length <= 1) {
            result += changeAscii(text.front());
        } else {
            AppendCharacter(result, Change(character, runs));
        }
        text.remove_prefix(std::max<std::size_t>(length, 1));
    }
    return result;
}

constexpr std::string_view Base64Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string ToText(float value) {
    return Shortest(value);
}
std::string ToText(double value) {
    return Shortest(value);
}

std::string FormatList(std::string_view format, std::span<const std::string> arguments) {
    std::string result;
    for (std::size_t at = 0; at < format.size();) {
        const std::size_t open = std::min(format.find('{', at), format.size());
        result += format.substr(at, open - at);
        if (open == format.size()) break;
        std::size_t place = 0;
        const char* const end = format.data() + format.size();
        const auto [close, error] = std::from_chars(format.data() + open + 1, end, place);
        if (error == std::errc::invalid_argument || close == end || *close != '}') {
            result += '{';
            at = open + 1;
            continue;
        }
        if (error != std::errc() || place >= arguments.size()) {
            throw ArgumentError("no argument for a placeholder in \"" + std::string(format) + "\"");
        }
        result += arguments[place];
        at = close + 1 - format.data();
    }
    return result;
}

std::string_view NumberPart(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return text;
}

template <>
std::optional<bool> TryParse<bool>(std::string_view text) {
    const std::string word = ToLower(Trim(text));
    if (word == "true") return true;
    if (word == "false") return false;
    return std::nullopt;
}

std::string_view Trim(std::string_view text) {
    const std::size_t first = text.find_first_not_of(Spaces);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(Spaces) - first + 1);
}

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    if (separator.empty()) return {std::string(text)};
    for (std::size_t end; (end = text.find(separator)) != std::string_view::npos;) {
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(end + separator.size());
    }
    pieces.emplace_back(text);
    return pieces;
}

std::string Join(std::span<const std::string> pieces, std::string_view separator) {
    std::string text;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        if (i > 0) text += separator;
        text += pieces[i];
    }
    return text;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
    return Join(Split(text, what), with);
}

std::string ToUpper(std::string_view text) {
    return ChangeCase(text, ToUpperRuns, [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
}
std::string ToLower(std::string_view text) {
    return ChangeCase(text, ToLowerRuns, [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
}

char32_t TakeCharacter(std::string_view& text) {
    char32_t character;
    const std::size_t length = Decode(text, character);
    text.remove_prefix(std::max<std::size_t>(length, 1));
    return length ? character : Replacement;
}

std::size_t CountCharacters(std::string_view text) {
    std::size_t count = 0;
    for (; !text.empty(); ++count) TakeCharacter(text);
    return count;
}

void AppendCharacter(std::string& text, char32_t character) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if ((character >= 0xD800 && character < 0xE000) || character > 0x10FFFF) character = Replacement;
    if (character < 0x80) {
        add(character);
    } else if (character < 0x800) {
        add(0xC0 | character >> 6);
        add(0x80 | (character & 0x3F));
    } else if (character < 0x10000) {
        add(0xE0 | character >> 12);
        add(0x80 | (character >> 6 & 0x3F));
        add(0x80 | (character & 0x3F));
    } else {
        add(0xF0 | character >> 18);
        add(0x80 | (character >> 12 & 0x3F));
        add(0x80 | (character >> 6 & 0x3F));
        add(0x80 | (character & 0x3F));
    }
}

bool IsUtf8(std::string_view text) {
    for (char32_t character; !text.empty();) {
        const std::size_t length = Decode(text, character);
        if (length == 0) return false;
        text.remove_prefix(length);
    }
    return true;
}

std::string ToUtf8(std::u16string_view text) {
    std::string result;
    result.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        char32_t character = text[i];
        const bool isPair = character >= 0xD800 && character < 0xDC00 && i + 1 < text.size() &&
                            text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000;
        if (isPair) character = 0x10000 + ((character - 0xD800) << 10) + (text[++i] - 0xDC00);
        AppendCharacter(result, character);
    }
    return result;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string result;
    result.reserve(text.size());
    while (!text.empty()) {
        const char32_t character = TakeCharacter(text);
        if (character < 0x10000) {
            result += static_cast<char16_t>(character);
        } else {
            result += static_cast<char16_t>(0xD7C0 + (character >> 10));
            result += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
        }
    }
    return result;
}

std::string ToBase64(ByteView bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const auto byte = [&](std::size_t at) -> unsigned { return at < bytes.size() ? bytes[at] : 0; };
        const unsigned group = byte(i) << 16 | byte(i + 1) << 8 | byte(i + 2);
        text += Base64Letters[group >> 18];
        text += Base64Letters[group >> 12 & 63];
        text += i + 1 < bytes.size() ? Base64Letters[group >> 6 & 63] : '=';
        text += i + 2 < bytes.size() ? Base64Letters[group & 63] : '=';
    }
    return text;
}

std::optional<Bytes> FromBase64(std::string_view text) {
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3);
    unsigned group = 0;
    int letters = 0, padding = 0;
    for (const char c : text) {
        if (Spaces.find(c) != std::string_view::npos) continue;
        const std::size_t value = Base64Letters.find(c);
        if (c == '=' ? letters % 4 + padding < 2 || ++padding > 2
                     : value == std::string_view::npos || padding > 0) {
            return std::nullopt;
        }
        if (c == '=') continue;
        group = group << 6 | static_cast<unsigned>(value);
        if (++letters % 4 != 0) continue;
        for (const int shift : {16, 8, 0}) bytes.push_back(static_cast<std::uint8_t>(group >> shift));
        group = 0;
    }
    if ((letters + padding) % 4 != 0) return std::nullopt;
    if (padding == 1) {
        bytes.push_back(static_cast<std::uint8_t>(group >> 10));
        bytes.push_back(static_cast<std::uint8_t>(group >> 2));
    } else if (padding == 2) {
        bytes.push_back(static_cast<std::uint8_t>(group >> 4));
    }
    return bytes;
}

}  // namespace Engine
