#pragma once

#include <array>
#include <memory>
#include <type_traits>
#include <vector>

#include "engine/data/Message.h"
#include "engine/math/Numbers.h"
#include "engine/math/Quaternion.h"

namespace Engine {

/// Base class of messages that list their fields once, for both writing and reading:
///
///     struct HitMessage : MessageRecord<HitMessage> {
///         Vector3 Point;
///         int32_t Damage = 0;
///         std::vector<SurfaceHit> Surfaces;
///         static void Exchange(auto& codec, auto& m) { codec(m.Point, Packed(m.Damage), m.Surfaces); }
///     };
///
/// A field's type determines how it is sent: an enum as its underlying type, a std::vector as a 16-bit count
/// and its elements, a record as its own fields. The wrappers below select other formats. A plain struct with
/// an `Exchange` can also be a field. Code that differs between writing and reading checks `codec.IsReading`.
template <class Self>
struct MessageRecord : MessageBase {
    void Serialize(MessageWriter& writer) const override;
    void Deserialize(MessageReader& reader) override;
};

/// An int or enum in as few bytes as it needs: one for values up to 240, five for negative numbers.
template <class T>
struct Packed {
    explicit Packed(T& field) : value(field) {}
    T& value;
};

/// A number that is known to fit into a different type, for example an int that is sent as a byte.
template <class Sent, class T>
struct SentAs {
    T& value;
};
template <class Sent, class T>
SentAs<Sent, T> As(T& field) {
    return {field};
}

/// A float up to ±32.767 with three decimals, in 16 bits. Larger values wrap around.
template <class T>
struct Thousandths {
    explicit Thousandths(T& field) : value(field) {}
    T& value;
};

/// A list whose count is not sent in 16 bits: `codec(Counted<uint8_t>(m.Layers))`.
template <class Count, class T>
struct CountedList {
    T& list;
};
template <class Count, class T>
CountedList<Count, T> Counted(T& list) {
    return {list};
}

/// Writes fields; see MessageRecord.
class RecordWriter {
  public:
    static constexpr bool IsReading = false;
    explicit RecordWriter(MessageWriter& writer) : _writer(writer) {}

    void operator()(const auto&... fields) { (Write(fields), ...); }
    MessageWriter& Writer() { return _writer; }

  private:
    template <class T>
    void Write(const T& value) {
        if constexpr (std::is_enum_v<T>)
            Write(static_cast<std::underlying_type_t<T>>(value));
        else if constexpr (std::is_base_of_v<MessageBase, T>)
            value.Serialize(_writer);
        else
            T::Exchange(*this, value);
    }
    void Write(bool value) { _writer.WriteBool(value); }
    void Write(std::uint8_t value) { _writer.WriteByte(value); }
    void Write(std::int16_t value) { _writer.WriteInt16(value); }
    void Write(std::uint16_t value) { _writer.WriteUInt16(value); }
    void Write(std::int32_t value) { _writer.WriteInt32(value); }
    void Write(std::uint32_t value) { _writer.WriteInt32(static_cast<std::int32_t>(value)); }
    void Write(float value) { _writer.WriteFloat(value); }
    void Write(const Vector2& value) { _writer.WriteVector2(value); }
    void Write(const Vector3& value) { _writer.WriteVector3(value); }
    void Write(const Quaternion& value) { (*this)(value.x, value.y, value.z, value.w); }
    void Write(const std::string& value) { _writer.WriteText(value); }

    template <class T>
    void Write(const Packed<T>& field) {
        _writer.WritePacked(static_cast<std::uint32_t>(field.value));
    }
    template <class Sent, class T>
    void Write(const SentAs<Sent, T>& field) {
        Write(static_cast<Sent>(field.value));
    }
    template <class T>
    void Write(const Thousandths<T>& field) {
        Write(static_cast<std::int16_t>(ToInt32(field.value * 1000)));
    }
    template <class T>
    void Write(const std::shared_ptr<T>& record) {
        Write(*record);
    }
    template <class T, std::size_t count>
    void Write(const std::array<T, count>& list) {
        for (const T& one : list) Write(one);
    }
    template <class T>
    void Write(const std::vector<T>& list) {
        Write(CountedList<std::uint16_t, const std::vector<T>>{list});
    }
    template <class Count, class T>
    void Write(const CountedList<Count, T>& field) {
        const auto count = static_cast<Count>(field.list.size());
        if (count != field.list.size()) throw ArgumentError("a list is too long for its message");
        Write(count);
        for (const auto& one : field.list) Write(one);
    }

    MessageWriter& _writer;
};

/// Reads fields; see MessageRecord. Counts are checked against the bytes that are left.
class RecordReader {
  public:
    static constexpr bool IsReading = true;
    explicit RecordReader(MessageReader& reader) : _reader(reader) {}

    void operator()(auto&&... fields) { (Read(fields), ...); }
    MessageReader& Reader() { return _reader; }

  private:
    template <class T>
    void Read(T& value) {
        if constexpr (std::is_enum_v<T>)
            value = static_cast<T>(One<std::underlying_type_t<T>>());
        else if constexpr (std::is_base_of_v<MessageBase, T>)
            value.Deserialize(_reader);
        else
            T::Exchange(*this, value);
    }
    void Read(bool& value) { value = _reader.ReadBool(); }
    void Read(std::uint8_t& value) { value = _reader.ReadByte(); }
    void Read(std::int16_t& value) { value = _reader.ReadInt16(); }
    void Read(std::uint16_t& value) { value = _reader.ReadUInt16(); }
    void Read(std::int32_t& value) { value = _reader.ReadInt32(); }
    void Read(std::uint32_t& value) { value = static_cast<std::uint32_t>(_reader.ReadInt32()); }
    void Read(float& value) { value = _reader.ReadFloat(); }
    void Read(Vector2& value) { value = _reader.ReadVector2(); }
    void Read(Vector3& value) { value = _reader.ReadVector3(); }
    void Read(Quaternion& value) { (*this)(value.x, value.y, value.z, value.w); }
    void Read(std::string& value) { value = _reader.ReadText(); }

    template <class T>
    void Read(Packed<T>& field) {
        field.value = static_cast<T>(_reader.ReadPacked());
    }
    template <class Sent, class T>
    void Read(SentAs<Sent, T>& field) {
        field.value = static_cast<T>(One<Sent>());
    }
    template <class T>
    void Read(Thousandths<T>& field) {
        field.value = static_cast<T>(_reader.ReadInt16()) / 1000;
    }
    /// Creates a new record, because the old one may be in use elsewhere.
    template <class T>
    void Read(std::shared_ptr<T>& record) {
        record = std::make_shared<T>();
        Read(*record);
    }
    template <class T, std::size_t count>
    void Read(std::array<T, count>& list) {
        for (T& one : list) Read(one);
    }
    template <class T>
    void Read(std::vector<T>& list) {
        CountedList<std::uint16_t, std::vector<T>> field{list};
        Read(field);
    }
    template <class Count, class T>
    void Read(CountedList<Count, T>& field) {
        const auto count = static_cast<std::size_t>(One<Count>());
        field.list.clear();
        field.list.resize(_reader.CheckCount(count, 1));
        for (auto& one : field.list) Read(one);
    }

    template <class T>
    T One() {
        T value{};
        Read(value);
        return value;
    }

    MessageReader& _reader;
};

template <class Self>
void MessageRecord<Self>::Serialize(MessageWriter& writer) const {
    RecordWriter codec(writer);
    Self::Exchange(codec, static_cast<const Self&>(*this));
}
template <class Self>
void MessageRecord<Self>::Deserialize(MessageReader& reader) {
    RecordReader codec(reader);
    Self::Exchange(codec, static_cast<Self&>(*this));
}

}  // namespace Engine
