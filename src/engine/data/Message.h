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

/// A record that is sent between players: its fields one after the other, without names or gaps. Reading must
/// follow exactly the same sequence as writing.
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

/// Writes messages to a buffer that grows. Numbers of a fixed size are little-endian.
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
    /// Takes one byte for values up to 240, and up to five for larger and negative numbers.
    void WritePacked(std::uint32_t value);
    /// Writes the length in 16 bits, then the UTF-8 bytes. Throws ArgumentError for 32768 bytes or more.
    void WriteText(std::string_view value);
    void WriteBytes(ByteView value);

    /// Returns the bytes written so far.
    Bytes Written() const { return {_buffer.begin(), _buffer.begin() + _size}; }
    /// Returns the whole buffer: the written bytes, then zeros up to its capacity. It starts with 64 bytes
    /// and grows by half until the message fits.
    const Bytes& Buffer() const { return _buffer; }

  private:
    std::uint8_t* Extend(std::size_t count);
    void WriteNumber(std::uint32_t value, int bytes);

    Bytes _buffer = Bytes(64);
    std::size_t _size = 0;
};

/// Reads what a MessageWriter has written. The bytes come from other players, so lengths are checked before
/// memory is allocated for them: throws OutOfRangeError if the bytes end early or a float is not finite.
class MessageReader {
  public:
    /// Reads bytes that outlive the reader, or bytes that it takes over.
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

    /// Call this before creating a list. Throws OutOfRangeError if fewer than `count` times `bytesEach` bytes
    /// are left. Returns the count: `shots.resize(reader.CheckCount(reader.ReadUInt16(), 14))`.
    std::size_t CheckCount(std::size_t count, std::size_t bytesEach) const;
    /// Returns how many bytes are left.
    std::size_t Rest() const { return _rest.size(); }

  private:
    ByteView Take(std::size_t count);
    std::uint32_t ReadNumber(int bytes);

    Bytes _own;
    ByteView _rest;
};

/// Convert a message to bytes and back. Anything after the message is ignored.
Bytes WriteMessage(const MessageBase& message);
template <class Message>
Message ReadMessage(ByteView bytes) {
    MessageReader reader(bytes);
    Message message;
    message.Deserialize(reader);
    return message;
}

}  // namespace Engine
