#pragma once

#include <array>
#include <charconv>
#include <concepts>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/runtime/Bytes.h"

/// Text is UTF-8. Text that may be missing is std::optional<std::string>: missing is not the same as empty.
namespace Engine {

// ---- Values as text. Numbers have the shortest form that round-trips, and never a decimal comma.

std::string ToText(float value);
std::string ToText(double value);
inline std::string ToText(bool value) {
    return value ? "True" : "False";
}
inline std::string ToText(char value) {
    return std::string(1, value);
}
template <std::integral T>
std::string ToText(T value) {
    return std::to_string(value);
}
inline std::string ToText(std::string_view value) {
    return std::string(value);
}
inline std::string ToText(const char* value) {
    return value ? value : "";
}
inline std::string ToText(const std::string& value) {
    return value;
}
template <class T>
std::string ToText(const std::optional<T>& value) {
    return value ? ToText(*value) : std::string();
}
/// Returns the value's name if the enumeration has an EnumTable, or else its number.
template <class E>
requires std::is_enum_v<E> std::string ToText(E value) {
    if constexpr (requires { EnumTableOf(value); }) {
        return EnumTableOf(value).NameOf(static_cast<std::int64_t>(value));
    } else {
        return std::to_string(static_cast<std::underlying_type_t<E>>(value));
    }
}

std::string FormatList(std::string_view format, std::span<const std::string> arguments);

/// Fills in numbered placeholders: Format("{0} of {1}", 2, 5) returns "2 of 5". Braces in arguments have no
/// effect. Throws ArgumentError if a placeholder has no argument. A brace that starts no placeholder is kept.
template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments) {
    const std::array<std::string, sizeof...(Arguments)> texts{ToText(arguments)...};
    return FormatList(format, texts);
}

// ---- Reading values: nullopt unless the whole text, apart from spaces around it, is a value of the type.

/// Returns the text as std::from_chars expects it, without surrounding spaces and without a plus sign.
std::string_view NumberPart(std::string_view text);

template <class T>
requires std::is_arithmetic_v<T> std::optional<T> TryParse(std::string_view text) {
    text = NumberPart(text);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}
/// Accepts "true" and "false" in any case.
template <>
std::optional<bool> TryParse<bool>(std::string_view text);

// ---- Pieces.

/// Returns the text without the white space at both ends.
std::string_view Trim(std::string_view text);
/// Always returns one piece more than there are separators; pieces may be empty.
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::string Join(std::span<const std::string> pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);

// ---- Letters of all alphabets. Bytes that are not UTF-8 stay as they are.

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

// ---- Encodings. Whatever is not valid UTF-8 or UTF-16 becomes U+FFFD.

bool IsUtf8(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::u16string ToUtf16(std::string_view text);
/// Removes the first character of the text, which must not be empty, and returns it.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
std::size_t CountCharacters(std::string_view text);
/// Whether it is a control character, such as a line break. Names and players' texts must not contain any.
constexpr bool IsControl(char32_t character) {
    return character < 0x20 || (character >= 0x7F && character < 0xA0);
}

/// Encodes as Base64, with the standard alphabet and padding.
std::string ToBase64(ByteView bytes);
/// Returns nullopt if the text is not Base64. White space in it is skipped.
std::optional<Bytes> FromBase64(std::string_view text);

inline ByteView AsBytes(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}
inline std::string_view AsText(ByteView bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace Engine
