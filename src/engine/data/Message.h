#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "engine/math/Vector3.h"
#include "engine/runtime/Bytes.h"

namespace Engine {

class MessageWriter;
class MessageReader;

/// A record that travels between players: its fields one after the other, without names or gaps.
/// Reading takes exactly the sequence that writing gave.
class MessageBase {
  public:
    virtual ~MessageBase() = default;
    virtual void Deserialize(MessageReader& reader) = 0;
    virtual void Serialize(MessageWriter& writer) const = 0;

  protected:
    MessageBase() = default;
    MessageBase(const MessageBase&) = default;
    MessageBase& operator=(const MessageBase&) = default;
};

/// Writes messages into a buffer that grows. All numbers have their lowest byte first.
class MessageWriter {
  public:
    void WriteByte(std::uint8_t value);
    void WriteBool(bool value) { WriteByte(value ? 1 : 0); }
    void WriteInt16(std::int16_t value) { WriteNumber(static_cast<std::uint16_t>(value), 2); }
    void WriteUInt16(std::uint16_t value) { WriteNumber(value, 2); }
    void WriteInt32(std::int32_t value) { WriteNumber(static_cast<std::uint32_t>(value), 4); }
    void WriteFloat(float value);
    void WriteVector2(Vector2 value);
    void WriteVector3(const Vector3& value);
    /// One byte for values up to 240, up to five for larger ones and for negative numbers.
    void WritePacked(std::uint32_t value);
    /// A count of 16 bits, then the UTF-8 bytes. 32768 of them or more raise ArgumentError. Missing text is
    /// written as empty text.
    void WriteText(std::string_view value);
    void WriteBytes(ByteView value);

    /// The bytes written so far.
    Bytes Written() const { return {_buffer.begin(), _buffer.begin() + _size}; }
    /// The whole buffer: what was written, then zeros up to its capacity. It starts with 64 bytes and grows
    /// by half until the message fits.
    const Bytes& Buffer() const { return _buffer; }

  private:
    std::uint8_t* Extend(std::size_t count);
    void WriteNumber(std::uint32_t value, int bytes);

    Bytes _buffer = Bytes(64);
    std::size_t _size = 0;
};

/// Reads what a MessageWriter wrote. The bytes come from other players: whatever does not fit into them, or
/// is no finite number, raises OutOfRangeError before anything is allocated for it. The bytes must outlive
/// the reader.
class MessageReader {
  public:
    /// Over bytes that outlive the reader, or over some of its own.
    explicit MessageReader(ByteView bytes) : _rest(bytes) {}
    explicit MessageReader(Bytes&& bytes) : _own(std::move(bytes)), _rest(_own) {}
    MessageReader(const MessageReader&) = delete;
    MessageReader& operator=(const MessageReader&) = delete;

    std::uint8_t ReadByte() { return Take(1)[0]; }
    /// Only 1 is true.
    bool ReadBool() { return ReadByte() == 1; }
    std::int16_t ReadInt16() { return static_cast<std::int16_t>(ReadUInt16()); }
    std::uint16_t ReadUInt16() { return static_cast<std::uint16_t>(ReadNumber(2)); }
    std::int32_t ReadInt32() { return static_cast<std::int32_t>(ReadNumber(4)); }
    float ReadFloat();
    Vector2 ReadVector2();
    Vector3 ReadVector3();
    std::uint32_t ReadPacked();
    std::string ReadText();

    /// For lists, before they are made: raises OutOfRangeError unless that many elements of at least this
    /// many bytes can follow. Returns the count: `shots.resize(reader.CheckCount(reader.ReadUInt16(), 14))`.
    std::size_t CheckCount(std::size_t count, std::size_t bytesEach) const;
    /// How many bytes are left.
    std::size_t Rest() const { return _rest.size(); }

  private:
    ByteView Take(std::size_t count);
    std::uint32_t ReadNumber(int bytes);

    Bytes _own;
    ByteView _rest;
};

/// A message's bytes, and a message made from bytes. What follows a message is ignored.
Bytes WriteMessage(const MessageBase& message);
template <class Message>
Message ReadMessage(ByteView bytes) {
    MessageReader reader(bytes);
    Message message;
    message.Deserialize(reader);
    return message;
}

}  // namespace Engine
