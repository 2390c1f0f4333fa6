#include "servers/players/MessageFields.h"

#include <algorithm>
#include <limits>

#include "engine/runtime/Text.h"

namespace Servers {
namespace {

bool HasControl(std::string_view text) {
    while (!text.empty()) {
        if (Engine::IsControl(Engine::TakeCharacter(text))) return true;
    }
    return false;
}

}  // namespace

const Engine::Json& MessageFields::Value(const char* key) const {
    const Engine::Json* const value = _message.Find(key);
    if (!value) throw BadMessage(std::string("'") + key + "' is missing");
    return *value;
}

std::string MessageFields::TextOf(const Engine::Json& value, std::size_t most) {
    if (!value.IsText() || !Engine::IsUtf8(value.AsText())) throw BadMessage("a value is not a text");
    if (Engine::CountCharacters(value.AsText()) > most) throw BadMessage("a text is too long");
    return value.AsText();
}

int MessageFields::NumberOf(const Engine::Json& value, int least, int most) {
    const std::int64_t number = value.IsBool() ? value.AsBool() : value.IsInteger() ? value.AsInt64() : -1;
    if ((!value.IsBool() && !value.IsInteger()) || number < least || number > most) {
        throw BadMessage("a value is not a number, or out of range");
    }
    return int(number);
}

std::vector<int> MessageFields::NumbersOf(const Engine::Json& value, std::size_t most) {
    if (!value.IsList() || value.AsList().size() > most)
        throw BadMessage("a value is not a list, or is too long");
    std::vector<int> numbers;
    for (const Engine::Json& number : value.AsList()) {
        numbers.push_back(NumberOf(number, 0, std::numeric_limits<int>::max()));
    }
    return numbers;
}

std::string MessageFields::Text(const char* key, std::size_t most, std::size_t least) const {
    const std::string text = TextOf(Value(key), most);
    if (Engine::CountCharacters(text) < least) throw BadMessage("a text is too short");
    return text;
}

std::string MessageFields::Line(const char* key, std::size_t most) const {
    const std::string text = Text(key, most, 1);
    if (HasControl(text)) throw BadMessage("a text contains control characters");
    return text;
}

int MessageFields::Number(const char* key, int least, int most) const {
    return NumberOf(Value(key), least, most);
}

AccountId MessageFields::Player(const char* key) const {
    const auto id = Engine::TryParse<AccountId>(Text(key, 20));
    if (!id) throw BadMessage("invalid player ID");
    return *id;
}

std::string MessageFields::Room(const char* key) const {
    const std::string room = Line(key, 200);
    // Rooms are part of players' records, which use these characters as separators.
    if (std::ranges::count(room, '%') != 1 || room.find_first_of(";#") != std::string::npos) {
        throw BadMessage("invalid room");
    }
    return room;
}

std::vector<int> MessageFields::Numbers(const char* key, std::size_t most) const {
    return NumbersOf(Value(key), most);
}

}  // namespace Servers
