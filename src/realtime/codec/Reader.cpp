#include "realtime/codec/Reader.h"

namespace Realtime {

void Reader::Fail(const char* expected) {
    throw Engine::OutOfRangeError(std::string("malformed message: expected ") + expected);
}

size_t Reader::ReadLength() {
    std::uint64_t value = 0;
    for (int shift = 0; shift < 64; shift += 7) {
        const std::uint8_t byte = Take(1)[0];
        value |= std::uint64_t(byte & 0x7f) << shift;
        if (byte < 0x80) return value;
    }
    Fail("the end of a number");
}

size_t Reader::ReadCount() {
    const size_t count = ReadLength();
    if (count > _bytes.size()) Fail("a count that the message can hold");
    return count;
}

namespace {

/// Calls `visit` with an empty value of the type that the mark stands for.
template <class Storage, class Visit, size_t... Indices>
void WithAlternative(std::uint8_t mark, Visit visit, std::index_sequence<Indices...>) {
    const bool found =
        ((mark == Indices && (visit(std::variant_alternative_t<Indices, Storage>()), true)) || ...);
    if (!found) Reader::Fail("a known type of value");
}

template <class Storage, class Visit>
void WithAlternative(std::uint8_t mark, Visit visit) {
    WithAlternative<Storage>(mark, visit, std::make_index_sequence<std::variant_size_v<Storage>>());
}

void CheckDepth(int depth) {
    if (depth >= Writer::MaxDepth) Reader::Fail("no further nesting");
}

}  // namespace

Value Reader::ReadValue(const PlayerLookup& players, int depth) {
    Value value;
    WithAlternative<Value::Storage>(Take(1)[0], [&](auto stored) {
        using T = decltype(stored);
        if constexpr (std::same_as<T, ListRef>) {
            value = ReadList(players, depth + 1);
        } else if constexpr (std::same_as<T, TableRef>) {
            value = ReadTable(players, depth + 1);
        } else if constexpr (std::same_as<T, PlayerRef>) {
            std::int32_t actorNumber;
            Read(actorNumber);
            value = players ? players(actorNumber) : nullptr;
        } else if constexpr (requires { *stored.get(); }) {
            std::remove_cvref_t<decltype(*stored)> items;
            Read(items);
            value = std::move(items);
        } else if constexpr (!std::same_as<T, std::monostate>) {
            Read(stored);
            value = std::move(stored);
        }
    });
    return value;
}

List Reader::ReadList(const PlayerLookup& players, int depth) {
    CheckDepth(depth);
    List values;
    for (size_t count = ReadCount(); count > 0; --count) values.push_back(ReadValue(players, depth));
    return values;
}

TableRef Reader::ReadTable(const PlayerLookup& players, int depth) {
    CheckDepth(depth);
    auto table = std::make_shared<Table>();
    for (size_t count = ReadCount(); count > 0; --count) {
        Key key = ReadKey();
        table->Set(std::move(key), ReadValue(players, depth));
    }
    return table;
}

Key Reader::ReadKey() {
    Key key = 0;
    WithAlternative<Key::Storage>(Take(1)[0], [&](auto part) {
        Read(part);
        key = Key(std::move(part));
    });
    return key;
}

Engine::ByteView Reader::SkipValue(int depth) {
    const Engine::ByteView before = _bytes;
    WithAlternative<Value::Storage>(Take(1)[0], [&](auto stored) {
        using T = decltype(stored);
        if constexpr (std::same_as<T, ListRef>) {
            SkipList(depth + 1);
        } else if constexpr (std::same_as<T, TableRef>) {
            SkipTable(depth + 1);
        } else if constexpr (std::same_as<T, PlayerRef>) {
            std::int32_t actorNumber;
            Read(actorNumber);
        } else if constexpr (std::same_as<T, std::string> ||
                             std::same_as<T, std::shared_ptr<const Engine::Bytes>>) {
            Take(ReadLength());
        } else if constexpr (requires { *stored.get(); }) {
            std::remove_cvref_t<decltype(*stored)> items;
            Read(items);
        } else if constexpr (!std::same_as<T, std::monostate>) {
            Read(stored);
        }
    });
    return before.first(before.size() - _bytes.size());
}

void Reader::SkipList(int depth) {
    CheckDepth(depth);
    for (size_t count = ReadCount(); count > 0; --count) SkipValue(depth);
}

void Reader::SkipTable(int depth) {
    CheckDepth(depth);
    for (size_t count = ReadCount(); count > 0; --count) {
        ReadKey();
        SkipValue(depth);
    }
}

List DecodeList(Engine::ByteView bytes, const Reader::PlayerLookup& players) {
    Reader reader(bytes);
    List values = reader.ReadList(players);
    reader.ExpectEnd();
    return values;
}

TableRef DecodeTable(Engine::ByteView bytes, const Reader::PlayerLookup& players) {
    Reader reader(bytes);
    TableRef table = reader.ReadTable(players);
    reader.ExpectEnd();
    return table;
}

void CheckList(Engine::ByteView bytes) {
    Reader reader(bytes);
    reader.SkipList();
    reader.ExpectEnd();
}

void CheckTable(Engine::ByteView bytes) {
    Reader reader(bytes);
    reader.SkipTable();
    reader.ExpectEnd();
}

}  // namespace Realtime
