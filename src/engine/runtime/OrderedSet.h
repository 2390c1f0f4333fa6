#pragma once

#include <initializer_list>
#include <variant>
#include <vector>

#include "engine/runtime/OrderedMap.h"

namespace Engine {

/// A set that keeps its values in the order in which they were added. Like an OrderedMap, it may change
/// during an iteration.
template <class T>
class OrderedSet {
    using Map = OrderedMap<T, std::monostate>;

  public:
    using ValueView = typename Map::KeyView;

    OrderedSet() = default;
    OrderedSet(std::initializer_list<T> values) {
        for (const T& value : values) Add(value);
    }

    std::size_t Count() const { return _map.Count(); }
    bool IsEmpty() const { return _map.IsEmpty(); }
    bool Contains(ValueView value) const { return _map.Contains(value); }
    std::vector<T> Values() const { return _map.Keys(); }

    /// Returns whether the value is new.
    bool Add(T value) {
        if (Contains(value)) return false;
        _map.Add(std::move(value), {});
        return true;
    }
    /// Returns whether the value was there.
    bool Remove(ValueView value) { return _map.Remove(value); }
    void Clear() { _map.Clear(); }

    class iterator {
      public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using pointer = const T*;
        using reference = const T&;

        iterator() = default;
        explicit iterator(typename Map::const_iterator at) : _at(at) {}
        const T& operator*() const { return _at->first; }
        const T* operator->() const { return &_at->first; }
        iterator& operator++() {
            ++_at;
            return *this;
        }
        iterator operator++(int) { return iterator(_at++); }
        bool operator==(const iterator&) const = default;

      private:
        typename Map::const_iterator _at;
    };
    using const_iterator = iterator;
    iterator begin() const { return iterator(_map.begin()); }
    iterator end() const { return iterator(_map.end()); }

  private:
    Map _map;
};

}  // namespace Engine
