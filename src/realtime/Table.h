#pragma once

#include "engine/runtime/OrderedMap.h"
#include "realtime/Value.h"

namespace Realtime {

/// The key of an entry: a text, an int or a byte. An int 1 and a byte 1 are different keys.
class Key {
  public:
    using Storage = std::variant<std::string, std::int32_t, std::uint8_t>;

    Key(std::string text) : _storage(std::move(text)) {}
    Key(std::string_view text) : _storage(std::string(text)) {}
    Key(const char* text) : _storage(std::string(text)) {}
    Key(std::int32_t number) : _storage(number) {}
    Key(std::uint8_t number) : _storage(number) {}

    /// Returns null unless the key is of that type.
    template <class T>
    const T* As() const {
        return std::get_if<T>(&_storage);
    }
    const Storage& Get() const { return _storage; }

    bool operator==(const Key&) const = default;

  private:
    Storage _storage;
};

std::string ToText(const Key& key);

}  // namespace Realtime

template <>
struct std::hash<Realtime::Key> {
    size_t operator()(const Realtime::Key& key) const {
        return std::hash<Realtime::Key::Storage>()(key.Get());
    }
};

namespace Realtime {

/// A table of properties, iterated in the order in which its keys were added.
///
/// An entry whose value is null counts as absent. Null entries only occur in tables of changes, where they
/// remove a key.
class Table : public Engine::OrderedMap<Key, Value> {
  public:
    using OrderedMap::OrderedMap;

    /// Returns null for absent entries.
    const Value& operator[](const Key& key) const;
    bool Has(const Key& key) const { return !(*this)[key].IsNull(); }

    /// Returns the value of a key, or `fallback` if it is absent. Throws InvalidCastError if the value has a
    /// different type.
    template <class T>
    T Get(const Key& key, T fallback) const {
        const Value& value = (*this)[key];
        return value.IsNull() ? fallback : value.As<T>();
    }

    /// Applies changes key by key: null removes a key, nested tables are replaced as a whole, and all other
    /// keys stay.
    void Merge(const Table& changes);
    void Put(const Key& key, const Value& value);
};

inline TableRef MakeTable(std::initializer_list<Table::Entry> entries = {}) {
    return std::make_shared<Table>(entries);
}

}  // namespace Realtime
