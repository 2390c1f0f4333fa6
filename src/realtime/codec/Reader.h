#pragma once

#include <cstring>
#include <functional>

#include "realtime/Table.h"
#include "realtime/codec/Writer.h"

namespace Realtime {

/// Reads what a `Writer` has written, from bytes that anybody may have sent.
///
/// Every read and every count is checked against the remaining bytes before anything is read or created.
/// Throws OutOfRangeError if something does not fit.
class Reader {
  public:
    /// Returns the player with this actor number, or null if there is none.
    using PlayerLookup = std::function<PlayerRef(std::int32_t actorNumber)>;

    explicit Reader(Engine::ByteView bytes) : _bytes(bytes) {}

    template <class... Fields>
    void operator()(Fields&... fields) {
        (Read(fields), ...);
    }

    void Read(bool& value) {
        const std::uint8_t byte = Take(1)[0];
        if (byte > 1) Fail("a boolean");
        value = byte;
    }
    void Read(std::uint8_t& value) { value = Take(1)[0]; }
    void Read(std::int16_t& value) { value = ReadSigned<std::int16_t>(); }
    void Read(std::int32_t& value) { value = ReadSigned<std::int32_t>(); }
    void Read(std::int64_t& value) { value = ReadSigned<std::int64_t>(); }
    void Read(std::uint32_t& value) { Copy(value); }
    void Read(std::uint64_t& value) { Copy(value); }
    void Read(float& value) { Copy(value); }
    void Read(double& value) { Copy(value); }
    void Read(Engine::Vector3& value) { (*this)(value.x, value.y, value.z); }
    void Read(Engine::Quaternion& value) { (*this)(value.x, value.y, value.z, value.w); }
    void Read(std::string& text) {
        const Engine::ByteView bytes = Take(ReadLength());
        text.assign(bytes.begin(), bytes.end());
    }
    void Read(Engine::Bytes& value) {
        const Engine::ByteView bytes = Take(ReadLength());
        value.assign(bytes.begin(), bytes.end());
    }
    template <class E>
        requires std::is_enum_v<E>
    void Read(E& value) {
        std::underlying_type_t<E> number;
        Read(number);
        value = static_cast<E>(number);
    }
    template <class T>
    void Read(std::vector<T>& values) {
        values.clear();
        const size_t count = ReadCount();
        values.reserve(std::min<size_t>(count, 1024));
        for (size_t i = 0; i < count; ++i) Read(values.emplace_back());
    }
    template <class Record>
        requires requires(Reader& reader, Record& record) { Record::Exchange(reader, record); }
    void Read(Record& record) {
        Record::Exchange(*this, record);
    }

    size_t ReadLength();
    /// Reads the number of things that take at least a byte each.
    size_t ReadCount();
    Engine::ByteView Take(size_t size) {
        if (size > _bytes.size()) Fail("more bytes");
        const Engine::ByteView taken = _bytes.first(size);
        _bytes = _bytes.subspan(size);
        return taken;
    }
    Engine::ByteView TakeRest() { return Take(_bytes.size()); }

    Value ReadValue(const PlayerLookup& players, int depth = 0);
    List ReadList(const PlayerLookup& players, int depth = 0);
    TableRef ReadTable(const PlayerLookup& players, int depth = 0);
    Key ReadKey();

    /// Skips a value after checking all of it. Returns its bytes.
    Engine::ByteView SkipValue(int depth = 0);
    void SkipList(int depth = 0);
    void SkipTable(int depth = 0);

    bool AtEnd() const { return _bytes.empty(); }
    /// Throws unless everything has been read.
    void ExpectEnd() const {
        if (!_bytes.empty()) Fail("nothing after the end");
    }

    [[noreturn]] static void Fail(const char* expected);

  private:
    template <class T>
    void Copy(T& value) {
        std::memcpy(&value, Take(sizeof(value)).data(), sizeof(value));
    }
    template <class T>
    T ReadSigned() {
        const std::uint64_t folded = ReadLength();
        const auto value = std::int64_t(folded >> 1 ^ (0 - (folded & 1)));
        if (value != T(value)) Fail("a smaller number");
        return T(value);
    }

    Engine::ByteView _bytes;
};

List DecodeList(Engine::ByteView bytes, const Reader::PlayerLookup& players);
TableRef DecodeTable(Engine::ByteView bytes, const Reader::PlayerLookup& players);

/// Throw OutOfRangeError unless the bytes are exactly one well-formed list or table.
void CheckList(Engine::ByteView bytes);
void CheckTable(Engine::ByteView bytes);

}  // namespace Realtime
