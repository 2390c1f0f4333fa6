#pragma once

#include "realtime/codec/Reader.h"

namespace Realtime {

/// A table as the server keeps it: the values stay as they were sent.
class EncodedTable {
  public:
    EncodedTable() = default;
    explicit EncodedTable(Engine::ByteView table) { Merge(table); }

    /// Null entries remove their keys.
    void Merge(Engine::ByteView changes);
    /// The same, unless the table would grow beyond the limit: then nothing changes.
    bool TryMerge(Engine::ByteView changes, size_t maxSize);

    /// Null when the key is absent.
    const Engine::Bytes* Find(const Key& key) const { return _values.Find(key); }
    size_t Size() const { return _size; }
    Engine::Bytes Encode() const;
    /// The present values of the keys that a change names, null for absent ones.
    Engine::Bytes ValuesFor(Engine::ByteView changes) const;
    /// Whether every entry of the other table stands here with the same value.
    bool Includes(Engine::ByteView table) const;
    /// Whether changes name one of these keys.
    static bool Names(Engine::ByteView changes, const std::vector<Key>& keys);
    /// Whether changes do nothing but set a whole number under that key.
    static bool OnlyCount(Engine::ByteView changes, const Key& counter);

  private:
    Engine::OrderedMap<Key, Engine::Bytes> _values;
    size_t _size = 0;
};

}  // namespace Realtime
