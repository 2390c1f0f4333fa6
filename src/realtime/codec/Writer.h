#pragma once

#include <cstring>
#include <string_view>

#include "realtime/Table.h"

namespace Realtime {

/// Encodes values for sending. `Reader` reads what this class writes.
///
/// Small lengths, counts and signed numbers take fewer bytes than large ones. Unsigned 32-bit numbers always
/// take four, so that the time of a stream item can be cut off and put back without reading the rest.
class Writer {
  public:
    /// The maximum depth of nested lists and tables, including the outermost one.
    static constexpr int MaxDepth = 8;

    Writer() = default;
    explicit Writer(size_t expectedSize) { _bytes.reserve(expectedSize); }

    /// Writes the fields of a message in order.
    template <class... Fields>
    void operator()(const Fields&... fields) {
        (Write(fields), ...);
    }

    void Write(bool value) { _bytes.push_back(value); }
    void Write(std::uint8_t value) { _bytes.push_back(value); }
    void Write(std::int16_t value) { Write(std::int64_t(value)); }
    void Write(std::int32_t value) { Write(std::int64_t(value)); }
    void Write(std::int64_t value) { WriteLength(std::uint64_t(value) << 1 ^ std::uint64_t(value >> 63)); }
    void Write(std::uint32_t value) { Append(&value, sizeof(value)); }
    void Write(std::uint64_t value) { Append(&value, sizeof(value)); }
    void Write(float value) { Append(&value, sizeof(value)); }
    void Write(double value) { Append(&value, sizeof(value)); }
    void Write(const Engine::Vector3& value) { (*this)(value.x, value.y, value.z); }
    void Write(const Engine::Quaternion& value) { (*this)(value.x, value.y, value.z, value.w); }
    void Write(const std::string& text) {
        WriteLength(text.size());
        Append(text.data(), text.size());
    }
    void Write(const Engine::Bytes& bytes) {
        WriteLength(bytes.size());
        WriteRaw(bytes);
    }
    template <class E>
        requires std::is_enum_v<E>
    void Write(E value) {
        Write(static_cast<std::underlying_type_t<E>>(value));
    }
    template <class T>
    void Write(const std::vector<T>& values) {
        WriteLength(values.size());
        for (const T& value : values) Write(value);
    }
    /// Writes a record or a message: a type whose `Exchange` lists its fields.
    template <class Record>
        requires requires(Writer& writer, Record& record) { Record::Exchange(writer, record); }
    void Write(const Record& record) {
        Record::Exchange(*this, record);
    }

    void WriteLength(std::uint64_t value) {
        for (; value >= 0x80; value >>= 7) _bytes.push_back(std::uint8_t(value | 0x80));
        _bytes.push_back(std::uint8_t(value));
    }
    void WriteRaw(Engine::ByteView bytes) { Append(bytes.data(), bytes.size()); }

    /// Write the game's values. Throw ArgumentError if they are nested too deeply.
    void WriteValue(const Value& value, int depth = 0);
    void WriteList(const List& values, int depth = 0);
    void WriteTable(const Table& table, int depth = 0);
    void WriteKey(const Key& key);

    size_t Size() const { return _bytes.size(); }
    Engine::Bytes Take() { return std::move(_bytes); }

  private:
    void Append(const void* data, size_t size) {
        const auto* start = static_cast<const std::uint8_t*>(data);
        _bytes.insert(_bytes.end(), start, start + size);
    }

    Engine::Bytes _bytes;
};

Engine::Bytes Encode(const List& values);
Engine::Bytes Encode(const Table& table);

}  // namespace Realtime
