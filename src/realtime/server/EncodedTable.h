#pragma once

#include "realtime/codec/Reader.h"

namespace Realtime {

/// A table as the server stores it: the values stay encoded, as they were sent.
class EncodedTable {
  public:
    EncodedTable() = default;
    explicit EncodedTable(Engine::ByteView table) { Merge(table); }

    /// Null entries remove their keys.
    void Merge(Engine::ByteView changes);
    /// Does the same, unless the table would exceed the limit: then nothing changes, and false is returned.
    bool TryMerge(Engine::ByteView changes, size_t maxSize);

    /// Returns null if the key is absent.
    const Engine::Bytes* Find(const Key& key) const { return _values.Find(key); }
    size_t Size() const { return _size; }
    Engine::Bytes Encode() const;
    /// Returns the current values of the keys in `changes`, null for absent ones.
    Engine::Bytes ValuesFor(Engine::ByteView changes) const;
    /// Whether this table has every entry of the other one, with the same value.
    bool Includes(Engine::ByteView table) const;
    /// Whether the changes contain one of these keys.
    static bool ContainsAny(Engine::ByteView changes, const std::vector<Key>& keys);
    /// Whether the changes do nothing but set this key to an integer.
    static bool OnlySetsInteger(Engine::ByteView changes, const Key& counter);

  private:
    Engine::OrderedMap<Key, Engine::Bytes> _values;
    size_t _size = 0;
};

}  // namespace Realtime
