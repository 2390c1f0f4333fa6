#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/runtime/Error.h"
#include "engine/runtime/OrderedMap.h"

namespace Engine {

class Json;
using JsonList = std::vector<Json>;
/// Members in the order in which they were added.
using JsonMap = OrderedMap<std::string, Json>;

/// Thrown for text that is not JSON, with the line and column, and for values that JSON cannot represent.
class JsonError : public ErrorKind<JsonError> {
    using ErrorKind::ErrorKind;
};

/// A value of a JSON tree. Copies of a list or map share it: changing one changes all of them.
///
///     Json message = JsonMap{{"kind", "login"}, {"levels", JsonList{1, 2.5, nullptr}}};
///     message.AsMap().Set("kind", "batch");
///     message.AsMap().At("levels").AsList().size();
///
/// JsonRecords.h converts records to trees and back.
class Json {
  public:
    Json(std::nullptr_t = nullptr) {}
    template <std::integral T>
    Json(T value) {
        if constexpr (std::is_same_v<T, bool>) {
            _value = value;
        } else {
            _value = static_cast<std::int64_t>(value);
        }
    }
    Json(double value) : _value(value) {}
    /// Stored as the double that is written with the same digits: 0.1f as 0.1.
    Json(float value);
    Json(const char* value) : _value(std::string(value)) {}
    Json(std::string_view value) : _value(std::string(value)) {}
    Json(std::string value) : _value(std::move(value)) {}
    /// A missing text becomes null.
    Json(std::optional<std::string> value) {
        if (value) _value = std::move(*value);
    }
    Json(JsonList value) : _value(std::make_shared<JsonList>(std::move(value))) {}
    Json(JsonMap value) : _value(std::make_shared<JsonMap>(std::move(value))) {}

    // ---- Kind. Numbers without a decimal point or exponent are whole, if they fit into 64 bits.

    bool IsNull() const { return std::holds_alternative<std::monostate>(_value); }
    bool IsBool() const { return std::holds_alternative<bool>(_value); }
    bool IsInteger() const { return std::holds_alternative<std::int64_t>(_value); }
    bool IsNumber() const { return IsInteger() || std::holds_alternative<double>(_value); }
    bool IsText() const { return std::holds_alternative<std::string>(_value); }
    bool IsList() const { return std::holds_alternative<std::shared_ptr<JsonList>>(_value); }
    bool IsMap() const { return std::holds_alternative<std::shared_ptr<JsonMap>>(_value); }
    /// Whether both are the same list or map, not just equal ones.
    bool IsSame(const Json& other) const;

    // ---- Value. Throws InvalidCastError for any other kind.

    bool AsBool() const;
    std::int64_t AsInt64() const;
    double AsDouble() const;  // including whole numbers
    const std::string& AsText() const [[clang::lifetimebound]];
    JsonList& AsList() const [[clang::lifetimebound]];
    JsonMap& AsMap() const [[clang::lifetimebound]];

    /// Converts other kinds, for readers that expect a whole number: null is 0, a bool 0 or 1, text is
    /// parsed, and fractions are cut off. Throws InvalidCastError for lists, maps and text that is not a
    /// whole number, and OverflowError if the number is out of range.
    std::int32_t ToInt32() const;

    // ---- Text. It is written without spaces. Writing throws JsonError for a number that is not finite.

    static Json Parse(std::string_view text);
    std::string Write() const;
    /// Writes all non-ASCII characters as \u escapes, for channels that cannot transmit them.
    std::string WriteAscii() const;

  private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, std::shared_ptr<JsonList>,
                 std::shared_ptr<JsonMap>>
        _value;
};

inline std::string ToText(const Json& value) {
    return value.Write();
}

}  // namespace Engine
