#include "realtime/Value.h"

#include "engine/runtime/Text.h"
#include "realtime/Player.h"
#include "realtime/Table.h"

namespace Realtime {

namespace {

constexpr const char* TypeNames[] = {"null",  "bool",   "byte",   "int16",      "int32", "int64",
                                     "float", "double", "text",   "bytes",      "ints",  "texts",
                                     "list",  "table",  "vector", "quaternion", "player"};
static_assert(std::size(TypeNames) == std::variant_size_v<Value::Storage>);

template <class Items, class Write>
std::string Enclose(const char* brackets, const Items& items, Write write) {
    std::string text(1, brackets[0]);
    for (const auto& item : items) {
        if (text.size() > 1) text += ", ";
        text += write(item);
    }
    return text + brackets[1];
}

std::string Quote(const std::string& text) {
    return '"' + text + '"';
}

struct TextOf {
    std::string operator()(std::monostate) const { return "null"; }
    std::string operator()(const std::string& text) const { return Quote(text); }
    std::string operator()(const std::shared_ptr<const Engine::Bytes>& bytes) const {
        return Enclose("<>", *bytes, [](std::uint8_t byte) { return std::to_string(byte); });
    }
    std::string operator()(const std::shared_ptr<const Ints>& numbers) const {
        return Enclose("[]", *numbers, [](std::int32_t number) { return std::to_string(number); });
    }
    std::string operator()(const std::shared_ptr<const Texts>& texts) const {
        return Enclose("[]", *texts, Quote);
    }
    std::string operator()(const ListRef& list) const {
        return Enclose("[]", *list, [](const Value& value) { return ToText(value); });
    }
    std::string operator()(const TableRef& table) const {
        return Enclose("{}", *table, [](const Table::Entry& entry) {
            return ToText(entry.first) + ": " + ToText(entry.second);
        });
    }
    std::string operator()(const PlayerRef& player) const {
        return "player " + std::to_string(player->ActorNumber());
    }
    std::string operator()(const auto& value) const { return Engine::ToText(value); }
};

}  // namespace

Player* PlayerRef::ThrowNoPlayer() {
    throw Engine::NullReferenceError("there is no such player: they may have left the room");
}

const char* Value::TypeName() const {
    return TypeNames[_storage.index()];
}

void Value::ClearEmpty() {
    const bool isEmpty = std::visit(
        [](const auto& value) {
            if constexpr (requires { value.get(); }) return value.get() == nullptr;
            return false;
        },
        _storage);
    if (isEmpty) _storage = std::monostate();
}

void Value::ThrowMismatch(const std::type_info& wanted) const {
    if (IsNull()) throw Engine::NullReferenceError("null was read as " + Engine::NameOf(wanted));
    throw Engine::InvalidCastError(std::string("a value of type ") + TypeName() + " was read as " +
                                   Engine::NameOf(wanted));
}

std::string ToText(const Value& value) {
    return std::visit(TextOf(), value.Get());
}

std::string ToText(const Key& key) {
    return std::visit([](const auto& part) { return Engine::ToText(part); }, key.Get());
}

const Value& Table::operator[](const Key& key) const {
    static const Value null;
    const Value* value = Find(key);
    return value ? *value : null;
}

void Table::Put(const Key& key, const Value& value) {
    if (value.IsNull()) {
        Remove(key);
    } else {
        Set(key, value);
    }
}

void Table::Merge(const Table& changes) {
    for (const Entry& change : changes) Put(change.first, change.second);
}

}  // namespace Realtime
