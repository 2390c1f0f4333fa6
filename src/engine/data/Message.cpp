#include "engine/data/Message.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/runtime/Error.h"
#include "engine/runtime/Text.h"

namespace Engine {
namespace {

constexpr std::size_t LongestText = 32767;

// Packed numbers up to these take 1, 2, 3 and 4 bytes.
constexpr std::uint32_t EndOfOne = 240;
constexpr std::uint32_t EndOfTwo = 2287;
constexpr std::uint32_t EndOfThree = 67823;
constexpr std::uint32_t EndOfFour = (1u << 24) - 1;

}  // namespace

std::uint8_t* MessageWriter::Extend(std::size_t count) {
    std::size_t capacity = _buffer.size();
    while (capacity < _size + count) capacity += capacity / 2;
    _buffer.resize(capacity);
    _size += count;
    return _buffer.data() + _size - count;
}

void MessageWriter::WriteByte(std::uint8_t value) {
    *Extend(1) = value;
}

void MessageWriter::WriteNumber(std::uint32_t value, int bytes) {
    std::uint8_t* const place = Extend(bytes);
    for (int i = 0; i < bytes; ++i) place[i] = static_cast<std::uint8_t>(value >> 8 * i);
}

void MessageWriter::WriteFloat(float value) {
    WriteNumber(std::bit_cast<std::uint32_t>(value), 4);
}
void MessageWriter::WriteVector2(Vector2 value) {
    WriteFloat(value.x);
    WriteFloat(value.y);
}
void MessageWriter::WriteVector3(const Vector3& value) {
    WriteFloat(value.x);
    WriteFloat(value.y);
    WriteFloat(value.z);
}

void MessageWriter::WritePacked(std::uint32_t value) {
    if (value <= EndOfOne) {
        WriteByte(static_cast<std::uint8_t>(value));
    } else if (value <= EndOfTwo) {
        const std::uint32_t rest = value - EndOfOne;
        WriteByte(static_cast<std::uint8_t>(241 + (rest >> 8)));
        WriteByte(static_cast<std::uint8_t>(rest));
    } else if (value <= EndOfThree) {
        const std::uint32_t rest = value - EndOfTwo - 1;
        WriteByte(249);
        WriteByte(static_cast<std::uint8_t>(rest >> 8));
        WriteByte(static_cast<std::uint8_t>(rest));
    } else {
        const bool isShort = value <= EndOfFour;
        WriteByte(isShort ? 250 : 251);
        WriteNumber(value, isShort ? 3 : 4);
    }
}

void MessageWriter::WriteText(std::string_view value) {
    if (value.size() > LongestText) throw ArgumentError("the text is too long for a message");
    WriteUInt16(static_cast<std::uint16_t>(value.size()));
    WriteBytes(AsBytes(value));
}

void MessageWriter::WriteBytes(ByteView value) {
    std::ranges::copy(value, Extend(value.size()));
}

ByteView MessageReader::Take(std::size_t count) {
    CheckCount(count, 1);
    const ByteView taken = _rest.first(count);
    _rest = _rest.subspan(count);
    return taken;
}

std::size_t MessageReader::CheckCount(std::size_t count, std::size_t bytesEach) const {
    if (count > _rest.size() / std::max<std::size_t>(bytesEach, 1)) {
        throw OutOfRangeError(Format("a message ends early: {0} times {1} bytes wanted, {2} left", count,
                                     bytesEach, _rest.size()));
    }
    return count;
}

std::uint32_t MessageReader::ReadNumber(int bytes) {
    const ByteView taken = Take(bytes);
    std::uint32_t value = 0;
    for (int i = 0; i < bytes; ++i) value |= static_cast<std::uint32_t>(taken[i]) << 8 * i;
    return value;
}

float MessageReader::ReadFloat() {
    const float value = std::bit_cast<float>(ReadNumber(4));
    if (!std::isfinite(value)) throw OutOfRangeError("a message contains a number that is not finite");
    return value;
}
Vector2 MessageReader::ReadVector2() {
    const float x = ReadFloat();
    return {x, ReadFloat()};
}
Vector3 MessageReader::ReadVector3() {
    const float x = ReadFloat();
    const float y = ReadFloat();
    return {x, y, ReadFloat()};
}

std::uint32_t MessageReader::ReadPacked() {
    const std::uint32_t first = ReadByte();
    if (first <= EndOfOne) return first;
    if (first < 249) return EndOfOne + 256 * (first - 241) + ReadByte();
    if (first == 249) {
        const std::uint32_t high = ReadByte();
        return EndOfTwo + 1 + 256 * high + ReadByte();
    }
    return ReadNumber(first == 250 ? 3 : 4);
}

std::string MessageReader::ReadText() {
    const std::string text(AsText(Take(ReadUInt16())));
    return IsUtf8(text) ? text : ToUtf8(ToUtf16(text));
}

Bytes WriteMessage(const MessageBase& message) {
    MessageWriter writer;
    message.Serialize(writer);
    return writer.Written();
}

}  // namespace Engine
