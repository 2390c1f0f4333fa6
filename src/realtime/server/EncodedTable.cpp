#include "realtime/server/EncodedTable.h"

namespace Realtime {

namespace {

constexpr std::uint8_t NullMark = 0;

template <class Visit>
void ForEach(Engine::ByteView table, Visit visit) {
    Reader reader(table);
    for (size_t count = reader.ReadCount(); count > 0; --count) {
        const Key key = reader.ReadKey();
        visit(key, reader.SkipValue());
    }
    reader.ExpectEnd();
}

template <class Bytes>
Engine::Bytes EncodeEntries(const Engine::OrderedMap<Key, Bytes>& entries, size_t expectedSize) {
    Writer writer(expectedSize);
    writer.WriteLength(entries.Count());
    for (const auto& [key, value] : entries) {
        writer.WriteKey(key);
        writer.WriteRaw(value);
    }
    return writer.Take();
}

size_t SizeOf(const Key& key) {
    const auto* text = key.As<std::string>();
    return 1 + (text ? text->size() : sizeof(std::int32_t));
}

}  // namespace

void EncodedTable::Merge(Engine::ByteView changes) {
    ForEach(changes, [&](const Key& key, Engine::ByteView value) {
        if (const Engine::Bytes* present = _values.Find(key)) _size -= SizeOf(key) + present->size();
        if (value[0] == NullMark) {
            _values.Remove(key);
            return;
        }
        _values.Set(key, Engine::Bytes(value.begin(), value.end()));
        _size += SizeOf(key) + value.size();
    });
}

bool EncodedTable::TryMerge(Engine::ByteView changes, size_t maxSize) {
    if (_size + changes.size() <= maxSize) {
        Merge(changes);
        return true;
    }
    EncodedTable changed = *this;
    changed.Merge(changes);
    if (changed._size > maxSize) return false;
    *this = std::move(changed);
    return true;
}

Engine::Bytes EncodedTable::Encode() const {
    return EncodeEntries(_values, _size + 8);
}

Engine::Bytes EncodedTable::ValuesFor(Engine::ByteView changes) const {
    Engine::OrderedMap<Key, Engine::ByteView> values;  // each key once, even if the changes repeat it
    ForEach(changes, [&](const Key& key, Engine::ByteView) {
        const Engine::Bytes* present = _values.Find(key);
        values.Set(key, present ? Engine::ByteView(*present) : Engine::ByteView(&NullMark, 1));
    });
    return EncodeEntries(values, changes.size());
}

bool EncodedTable::Includes(Engine::ByteView table) const {
    bool includes = true;
    ForEach(table, [&](const Key& key, Engine::ByteView value) {
        const Engine::Bytes* present = _values.Find(key);
        includes = includes && present && std::ranges::equal(*present, value);
    });
    return includes;
}

bool EncodedTable::ContainsAny(Engine::ByteView changes, const std::vector<Key>& keys) {
    bool isNamed = false;
    ForEach(changes, [&](const Key& key, Engine::ByteView) {
        isNamed = isNamed || std::ranges::count(keys, key) > 0;
    });
    return isNamed;
}

bool EncodedTable::OnlySetsInteger(Engine::ByteView changes, const Key& counter) {
    static const auto numberMark = std::uint8_t(Value(std::int32_t()).Get().index());
    bool isSo = true;
    ForEach(changes, [&](const Key& key, Engine::ByteView value) {
        isSo = isSo && key == counter && value[0] == numberMark;
    });
    return isSo;
}

}  // namespace Realtime
