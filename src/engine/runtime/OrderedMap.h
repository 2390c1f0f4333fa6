#pragma once

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/runtime/Error.h"
#include "engine/runtime/Text.h"

namespace Engine {

/// A map that keeps its keys in the order in which they were added; overwriting a value keeps its position.
/// References to values stay valid until their key is removed. Keys may be removed during an iteration; if
/// keys are added during one, it may miss some.
template <class Key, class Value>
class OrderedMap {
  public:
    using Entry = std::pair<const Key, Value>;
    /// The type for look-ups, so that looking up text needs no std::string.
    using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, const Key&>;

    template <class E>
    class Iterator;
    using iterator = Iterator<Entry>;
    using const_iterator = Iterator<const Entry>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries) Add(entry.first, entry.second);
    }
    OrderedMap(const OrderedMap& other) {
        for (const Entry& entry : other) Append(entry.first, entry.second);
    }
    OrderedMap(OrderedMap&& other) noexcept { Swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept {
        Swap(other);
        return *this;
    }

    // ---- Reading.

    std::size_t Count() const { return _count; }
    bool IsEmpty() const { return _count == 0; }
    bool Contains(KeyView key) const { return PositionOf(key) != Nowhere; }
    /// Throws KeyNotFoundError if there is no such key.
    Value& At(KeyView key) { return Get(key)->second; }
    const Value& At(KeyView key) const { return Get(key)->second; }
    /// Returns null if there is no such key.
    Value* Find(KeyView key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
    const Value* Find(KeyView key) const {
        const std::size_t position = PositionOf(key);
        return position == Nowhere ? nullptr : &_entries[position]->second;
    }
    std::vector<Key> Keys() const {
        std::vector<Key> keys;
        for (const Entry& entry : *this) keys.push_back(entry.first);
        return keys;
    }
    std::vector<Value> Values() const {
        std::vector<Value> values;
        for (const Entry& entry : *this) values.push_back(entry.second);
        return values;
    }

    // ---- Changing.

    /// Throws DuplicateKeyError if the key is already there.
    Value& Add(Key key, Value value) {
        if (Contains(key)) throw DuplicateKeyError("the key is already there" + Quoted(key));
        return Append(std::move(key), std::move(value));
    }
    /// Adds or overwrites.
    Value& Set(Key key, Value value) {
        if (Value* present = Find(key)) return *present = std::move(value);
        return Append(std::move(key), std::move(value));
    }
    /// Returns the value of a key, adding an empty value if there is no such key.
    Value& GetOrAdd(Key key) {
        if (Value* present = Find(key)) return *present;
        return Append(std::move(key), Value());
    }
    /// Returns whether the key was there.
    bool Remove(KeyView key) {
        const std::size_t position = PositionOf(key);
        if (position == Nowhere) return false;
        if (IsIndexed()) {
            const auto [first, last] = _index.equal_range(HashOf(key));
            _index.erase(
                std::find_if(first, last, [&](const auto& link) { return link.second == position; }));
        }
        --_count;
        // Destroy the entry last: its destructor may run code that uses this map.
        const std::unique_ptr<Entry> removed = std::move(_entries[position]);
        return true;
    }
    void Clear() { OrderedMap().Swap(*this); }

    iterator begin() { return iterator(*this, 0); }
    iterator end() { return iterator(*this, Nowhere); }
    const_iterator begin() const { return const_iterator(*this, 0); }
    const_iterator end() const { return const_iterator(*this, Nowhere); }

  private:
    static constexpr std::size_t Nowhere = static_cast<std::size_t>(-1);
    /// Up to this size, searching the entries is faster than using an index.
    static constexpr std::size_t MaxWithoutIndex = 8;

    static std::size_t HashOf(KeyView key) { return std::hash<std::remove_cvref_t<KeyView>>()(key); }
    static std::string Quoted(KeyView key) {
        if constexpr (requires { ToText(key); }) return ": '" + ToText(key) + "'";
        return {};
    }

    bool IsIndexed() const { return _entries.size() > MaxWithoutIndex; }
    std::size_t PositionOf(KeyView key) const {
        const auto isHere = [&](std::size_t position) {
            return _entries[position] && _entries[position]->first == key;
        };
        if (IsIndexed()) {
            const auto [first, last] = _index.equal_range(HashOf(key));
            for (auto link = first; link != last; ++link) {
                if (isHere(link->second)) return link->second;
            }
            return Nowhere;
        }
        for (std::size_t position = 0; position < _entries.size(); ++position) {
            if (isHere(position)) return position;
        }
        return Nowhere;
    }
    const std::unique_ptr<Entry>& Get(KeyView key) const {
        const std::size_t position = PositionOf(key);
        if (position == Nowhere) throw KeyNotFoundError("there is no such key" + Quoted(key));
        return _entries[position];
    }

    Value& Append(Key key, Value value) {
        auto entry = std::make_unique<Entry>(std::move(key), std::move(value));
        // Removed entries leave gaps, so that iterations can go on. Close them once half the list is gaps.
        if (_entries.size() >= MaxWithoutIndex && _entries.size() >= 2 * _count) {
            std::erase(_entries, nullptr);
            Reindex();
        }
        _entries.push_back(std::move(entry));
        ++_count;
        if (_entries.size() == MaxWithoutIndex + 1) {
            Reindex();
        } else if (IsIndexed()) {
            _index.emplace(HashOf(_entries.back()->first), _entries.size() - 1);
        }
        return _entries.back()->second;
    }
    void Reindex() {
        _index.clear();
        for (std::size_t position = 0; IsIndexed() && position < _entries.size(); ++position) {
            if (_entries[position]) _index.emplace(HashOf(_entries[position]->first), position);
        }
    }
    void Swap(OrderedMap& other) noexcept {
        _entries.swap(other._entries);
        _index.swap(other._index);
        std::swap(_count, other._count);
    }

    std::vector<std::unique_ptr<Entry>> _entries;
    std::unordered_multimap<std::size_t, std::size_t> _index;  // from hash to position
    std::size_t _count = 0;
};

/// An iterator. It holds an index instead of a pointer to an entry, so it survives changes to the map.
template <class Key, class Value>
template <class E>
class OrderedMap<Key, Value>::Iterator {
  public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    using pointer = E*;
    using reference = E&;

    Iterator() = default;
    Iterator(const OrderedMap& map, std::size_t position) : _entries(&map._entries), _position(position) {
        SkipGaps();
    }

    E& operator*() const { return *(*_entries)[_position]; }
    E* operator->() const { return (*_entries)[_position].get(); }
    Iterator& operator++() {
        ++_position;
        SkipGaps();
        return *this;
    }
    Iterator operator++(int) {
        const Iterator before = *this;
        ++*this;
        return before;
    }
    bool operator==(const Iterator& other) const {
        return _position == other._position || (IsAtEnd() && other.IsAtEnd());
    }

  private:
    bool IsAtEnd() const { return !_entries || _position >= _entries->size(); }
    void SkipGaps() {
        while (!IsAtEnd() && !(*_entries)[_position]) ++_position;
    }

    const std::vector<std::unique_ptr<Entry>>* _entries = nullptr;
    std::size_t _position = 0;
};

}  // namespace Engine
