#include "engine/data/Json.h"

#include <cmath>

#include "engine/runtime/Text.h"

namespace Engine {
namespace {

/// Deeper trees are rejected: text comes from outside, and a list that contains itself has no end.
constexpr int MaxDepth = 200;

class Parser {
  public:
    explicit Parser(std::string_view text) : _text(text) {}

    Json ParseAll() {
        Json value = ParseValue(0);
        SkipSpaces();
        if (_at != _text.size()) Fail("something follows the value");
        return value;
    }

  private:
    [[noreturn]] void Fail(std::string_view what) const {
        const std::string_view before = _text.substr(0, _at);
        const auto line = std::ranges::count(before, '\n') + 1;
        const std::size_t column = _at - (before.rfind('\n') + 1) + 1;
        throw JsonError(Format("line {0}, column {1}: {2}", line, column, what));
    }

    char Next() const { return _at < _text.size() ? _text[_at] : '\0'; }
    void SkipSpaces() { _at = std::min(_text.find_first_not_of(" \t\r\n", _at), _text.size()); }
    bool Take(std::string_view expected) {
        if (!_text.substr(_at).starts_with(expected)) return false;
        _at += expected.size();
        return true;
    }
    void Expect(std::string_view expected) {
        SkipSpaces();
        if (!Take(expected)) Fail(Format("expected '{0}'", expected));
    }

    Json ParseValue(int depth) {
        SkipSpaces();
        switch (Next()) {
            case '{':
                return ParseMap(depth + 1);
            case '[':
                return ParseList(depth + 1);
            case '"':
                return ParseText();
        }
        if (Take("null")) return nullptr;
        if (Take("true")) return true;
        if (Take("false")) return false;
        return ParseNumber();
    }

    /// Parses the items between two brackets, separated by commas.
    template <class ParseItem>
    void ParseItems(char close, int depth, ParseItem parseItem) {
        if (depth > MaxDepth) Fail("too many levels");
        ++_at;
        SkipSpaces();
        for (bool isFirst = true; Next() != close; isFirst = false, SkipSpaces()) {
            if (!isFirst) Expect(",");
            parseItem();
        }
        ++_at;
    }
    Json ParseList(int depth) {
        JsonList list;
        ParseItems(']', depth, [&] { list.push_back(ParseValue(depth)); });
        return list;
    }
    Json ParseMap(int depth) {
        JsonMap map;
        ParseItems('}', depth, [&] {
            SkipSpaces();
            if (Next() != '"') Fail("expected a member's name");
            std::string name = ParseText();
            Expect(":");
            map.Set(std::move(name), ParseValue(depth));
        });
        return map;
    }

    Json ParseNumber() {
        const std::size_t start = _at;
        const auto takeDigits = [&] {
            const std::size_t first = _at;
            while (Next() >= '0' && Next() <= '9') ++_at;
            if (_at == first) Fail(first == start ? "expected a value" : "expected a digit");
        };
        Take("-");
        if (!Take("0")) takeDigits();
        bool isWhole = true;
        if (Take(".")) {
            isWhole = false;
            takeDigits();
        }
        if (Take("e") || Take("E")) {
            isWhole = false;
            if (!Take("-")) Take("+");
            takeDigits();
        }
        const std::string_view digits = _text.substr(start, _at - start);
        if (isWhole) {
            if (const auto whole = TryParse<std::int64_t>(digits)) return *whole;
        }
        const auto number = TryParse<double>(digits);
        if (!number) Fail("the number is out of range");
        return *number;
    }

    std::string ParseText() {
        std::string result;
        for (++_at; !Take("\"");) {
            if (_at >= _text.size()) Fail("the text has no end");
            const unsigned char c = static_cast<unsigned char>(_text[_at]);
            if (c < 0x20) Fail("a text contains a control character");
            if (c == '\\') {
                ParseEscape(result);
            } else {
                result += _text[_at++];
            }
        }
        return result;
    }
    void ParseEscape(std::string& result) {
        static constexpr std::string_view Letters = "\"\\/bfnrt", Meanings = "\"\\/\b\f\n\r\t";
        ++_at;
        if (const std::size_t known = Letters.find(Next()); _at < _text.size() && known != Letters.npos) {
            result += Meanings[known];
            ++_at;
            return;
        }
        // Characters beyond 16 bits are written as a pair of escapes.
        std::u16string units;
        do {
            if (!Take("u")) Fail("unknown escape");
            units += ParseUnit();
        } while (units.size() == 1 && units[0] >= 0xD800 && units[0] < 0xDC00 &&
                 _text.substr(_at).starts_with("\\u") && Take("\\"));
        result += ToUtf8(units);
    }
    char16_t ParseUnit() {
        const std::string_view digits = _text.substr(_at, 4);
        unsigned unit = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
        if (digits.size() < 4 || error != std::errc() || end != digits.data() + 4)
            Fail("expected four hex digits");
        _at += 4;
        return static_cast<char16_t>(unit);
    }

    std::string_view _text;
    std::size_t _at = 0;
};

class Writer {
  public:
    explicit Writer(bool isAscii) : _isAscii(isAscii) {}
    std::string Take() { return std::move(_text); }

    void Write(const Json& value, int depth) {
        if (depth > MaxDepth) throw JsonError("too many levels to write");
        if (value.IsNull()) {
            _text += "null";
        } else if (value.IsBool()) {
            _text += value.AsBool() ? "true" : "false";
        } else if (value.IsInteger()) {
            _text += std::to_string(value.AsInt64());
        } else if (value.IsNumber()) {
            WriteDouble(value.AsDouble());
        } else if (value.IsText()) {
            WriteText(value.AsText());
        } else if (value.IsList()) {
            char separator = '[';
            for (const Json& item : value.AsList()) {
                _text += separator;
                Write(item, depth + 1);
                separator = ',';
            }
            _text += separator == '[' ? "[]" : "]";
        } else {
            char separator = '{';
            for (const auto& [name, member] : value.AsMap()) {
                _text += separator;
                WriteText(name);
                _text += ':';
                Write(member, depth + 1);
                separator = ',';
            }
            _text += separator == '{' ? "{}" : "}";
        }
    }

  private:
    void WriteDouble(double value) {
        if (!std::isfinite(value)) throw JsonError("JSON cannot represent " + ToText(value));
        const std::string digits = ToText(value);
        _text += digits;
        if (digits.find_first_of(".e") == std::string::npos) _text += ".0";  // so that it stays a double
    }
    void WriteText(std::string_view text) {
        _text += '"';
        while (!text.empty()) {
            const char c = text.front();
            if (c == '"' || c == '\\') {
                _text += {'\\', c};
                text.remove_prefix(1);
            } else if (c >= 0x20 && c < 0x7F) {
                _text += c;
                text.remove_prefix(1);
            } else {
                const char32_t character = TakeCharacter(text);
                if (character >= 0x80 && !_isAscii) {
                    AppendCharacter(_text, character);
                } else {
                    WriteEscaped(character);
                }
            }
        }
        _text += '"';
    }
    void WriteEscaped(char32_t character) {
        std::string letter;
        AppendCharacter(letter, character);
        for (const char16_t unit : ToUtf16(letter)) {
            _text += "\\u";
            for (const int shift : {12, 8, 4, 0}) _text += "0123456789abcdef"[unit >> shift & 15];
        }
    }

    std::string _text;
    bool _isAscii;
};

std::string WriteJson(const Json& value, bool isAscii) {
    Writer writer(isAscii);
    writer.Write(value, 0);
    return writer.Take();
}

template <class T, class Variant>
const T& Get(const Variant& value, std::string_view what) {
    static constexpr std::string_view Kinds[] = {"null", "a bool", "a whole number", "a number",
                                                 "text", "a list", "a map"};
    if (const T* held = std::get_if<T>(&value)) return *held;
    throw InvalidCastError(Format("expected {0}, found {1}", what, Kinds[value.index()]));
}

}  // namespace

Json::Json(float value) : _value(static_cast<double>(value)) {
    const auto sameDigits = TryParse<double>(ToText(value));
    if (sameDigits && static_cast<float>(*sameDigits) == value) _value = *sameDigits;
}

bool Json::IsSame(const Json& other) const {
    return (IsList() || IsMap()) && _value == other._value;
}

bool Json::AsBool() const {
    return Get<bool>(_value, "a bool");
}
std::int64_t Json::AsInt64() const {
    return Get<std::int64_t>(_value, "a whole number");
}
double Json::AsDouble() const {
    return IsInteger() ? static_cast<double>(AsInt64()) : Get<double>(_value, "a number");
}
const std::string& Json::AsText() const {
    return Get<std::string>(_value, "text");
}
JsonList& Json::AsList() const {
    return *Get<std::shared_ptr<JsonList>>(_value, "a list");
}
JsonMap& Json::AsMap() const {
    return *Get<std::shared_ptr<JsonMap>>(_value, "a map");
}

std::int32_t Json::ToInt32() const {
    if (IsNull()) return 0;
    if (IsBool()) return AsBool();
    double number = 0;
    if (IsText()) {
        const auto whole = TryParse<std::int64_t>(AsText());
        if (!whole) throw InvalidCastError("'" + AsText() + "' is not a whole number");
        number = static_cast<double>(*whole);
    } else {
        number = std::trunc(AsDouble());
    }
    if (!(number >= INT32_MIN && number <= INT32_MAX)) {
        throw OverflowError(Format("{0} does not fit into 32 bits", number));
    }
    return static_cast<std::int32_t>(number);
}

Json Json::Parse(std::string_view text) {
    return Parser(text).ParseAll();
}
std::string Json::Write() const {
    return WriteJson(*this, false);
}
std::string Json::WriteAscii() const {
    return WriteJson(*this, true);
}

}  // namespace Engine
