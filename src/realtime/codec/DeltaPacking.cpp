#include "realtime/codec/DeltaPacking.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <limits>
#include <vector>

#include "realtime/codec/Reader.h"

namespace Realtime {

namespace {

/// The steps that produce the bytes in order. For each new byte, a place in the known bytes moves on by one.
enum class Step {
    Copy,    // one or more known bytes
    Near,    // a number, as the difference from the known one
    Byte,    // a new byte
    Again,   // the same number as a given distance before
    Onward,  // a number, as the difference from the extrapolation of the two before it
    Next,    // a number, as the difference from the one before it
    Shift,   // moves the place in the known bytes, because something there is longer or shorter
};
constexpr size_t StepCount = 7;

struct Code {
    std::uint32_t bits;
    int length;
};
/// Frequent steps have short codes. No code is a prefix of another one.
constexpr std::array<Code, StepCount> StepCodes{
    {{0b00, 2}, {0b01, 2}, {0b100, 3}, {0b101, 3}, {0b110, 3}, {0b1110, 4}, {0b1111, 4}}};

constexpr int NumberSize = 4;
constexpr int LengthBits = 5;    // for the length of a difference
constexpr int DistanceBits = 8;  // for Again; distances start at NumberSize
constexpr int ShiftBits = 4;     // for Shift: by how many numbers, in either direction
constexpr int MaxShift = 1 << (ShiftBits - 1);

class BitWriter {
  public:
    void Write(std::uint32_t value, int count) {
        _waiting = _waiting << count | value;
        for (_count += count; _count >= 8; _count -= 8)
            _bytes.push_back(std::uint8_t(_waiting >> (_count - 8)));
    }
    Engine::Bytes Take() {
        if (_count > 0) Write(0, 8 - _count);
        return std::move(_bytes);
    }

  private:
    Engine::Bytes _bytes;
    std::uint64_t _waiting = 0;
    int _count = 0;
};

class BitReader {
  public:
    explicit BitReader(Engine::ByteView bytes) : _bytes(bytes) {}
    std::uint32_t Read(int count) {
        for (; _count < count; _count += 8) {
            if (_next == _bytes.size()) Reader::Fail("more packed bits");
            _waiting = _waiting << 8 | _bytes[_next++];
        }
        _count -= count;
        return std::uint32_t(_waiting >> _count & ((std::uint64_t(1) << count) - 1));
    }
    void ExpectEnd() const {
        if (_next != _bytes.size()) Reader::Fail("nothing after the packed bytes");
    }

  private:
    Engine::ByteView _bytes;
    size_t _next = 0;
    std::uint64_t _waiting = 0;
    int _count = 0;
};

/// A positive number is written in binary, after one zero for each digit but the first.
int CountLength(std::uint32_t count) {
    return 2 * std::bit_width(count) - 1;
}
void WriteCount(BitWriter& writer, std::uint32_t count) {
    writer.Write(0, std::bit_width(count) - 1);
    writer.Write(count, std::bit_width(count));
}
std::uint32_t ReadCount(BitReader& reader) {
    int length = 1;
    while (reader.Read(1) == 0) {
        if (++length > 16) Reader::Fail("a shorter count");
    }
    return 1u << (length - 1) | reader.Read(length - 1);
}

/// Returns 0 beyond the ends.
std::uint32_t NumberAt(Engine::ByteView bytes, std::ptrdiff_t at) {
    std::uint32_t number = 0;
    if (at >= 0 && at + NumberSize <= std::ptrdiff_t(bytes.size()))
        std::memcpy(&number, &bytes[size_t(at)], 4);
    return number;
}

/// Returns the value that a number is expected to have.
std::uint32_t Expect(Step step, Engine::ByteView known, std::ptrdiff_t place, Engine::ByteView bytes,
                     std::ptrdiff_t at) {
    const std::uint32_t last = NumberAt(bytes, at - NumberSize);
    if (step == Step::Near) return NumberAt(known, place);
    return step == Step::Next ? last : 2 * last - NumberAt(bytes, at - 2 * NumberSize);
}

/// Turns small differences of either sign into small numbers.
std::uint32_t Fold(std::uint32_t difference) {
    return difference << 1 ^ (0 - (difference >> 31));
}
std::uint32_t Unfold(std::uint32_t folded) {
    return folded >> 1 ^ (0 - (folded & 1));
}

/// Searches for the steps that need the fewest bits. Keeps the cheapest way to each byte.
class Packer {
  public:
    Packer(Engine::ByteView known, Engine::ByteView bytes)
        : _known(known), _bytes(bytes), _ways(bytes.size() + 1) {}

    Engine::Bytes Pack() {
        _ways[0].cost = 0;
        for (size_t at = 0; at < _bytes.size(); ++at) Continue(std::ptrdiff_t(at));
        std::vector<const Way*> path;
        for (size_t at = _bytes.size(); at > 0; at = size_t(_ways[at].from)) path.push_back(&_ways[at]);
        BitWriter writer;
        WriteCount(writer, std::uint32_t(_bytes.size() + 1));
        for (size_t i = path.size(); i-- > 0;) Write(writer, *path[i]);
        return writer.Take();
    }

  private:
    struct Way {
        int cost = std::numeric_limits<int>::max();  // in bits
        std::ptrdiff_t from = 0;
        std::ptrdiff_t shift = 0;  // from the byte to the place in the known bytes
        Step step = Step::Byte;
        std::uint32_t value = 0;
        bool isShifted = false;  // before the step
    };

    std::ptrdiff_t Place(std::ptrdiff_t at) const { return at + _ways[size_t(at)].shift; }

    void Try(std::ptrdiff_t from, std::ptrdiff_t size, Step step, std::uint32_t value, int cost) {
        const Way& before = _ways[size_t(from)];
        Way& way = _ways[size_t(from + size)];
        cost += before.cost + StepCodes[size_t(step)].length;
        if (cost < way.cost) way = {cost, from, before.shift, step, value};
    }

    size_t SameBytes(std::ptrdiff_t at, std::ptrdiff_t place) const {
        size_t count = 0;
        while (place >= 0 && size_t(place) + count < _known.size() && size_t(at) + count < _bytes.size() &&
               _known[size_t(place) + count] == _bytes[size_t(at) + count])
            ++count;
        return count;
    }

    /// Tries the steps that can follow.
    void Continue(std::ptrdiff_t at) {
        if (_ways[size_t(at)].cost == std::numeric_limits<int>::max()) return;
        const size_t same = SameBytes(at, Place(at));
        // Also try shorter copies: a number may begin with bytes that happen to match the known ones.
        for (size_t count = same; count > 0 && count + NumberSize > same; --count) {
            Try(at, std::ptrdiff_t(count), Step::Copy, std::uint32_t(count),
                CountLength(std::uint32_t(count)));
        }
        Try(at, 1, Step::Byte, _bytes[size_t(at)], 8);
        if (same < 2 * NumberSize) TryShifts(at, same);
        if (same >= NumberSize || size_t(at) + NumberSize > _bytes.size()) return;

        const std::uint32_t number = NumberAt(_bytes, at);
        for (const Step step : {Step::Near, Step::Next, Step::Onward}) {
            const std::uint32_t folded = Fold(number - Expect(step, _known, Place(at), _bytes, at));
            const int length = std::bit_width(folded);
            if (length < 1 << LengthBits)
                Try(at, NumberSize, step, folded, LengthBits + std::max(length - 1, 0));
        }
        for (std::ptrdiff_t distance = NumberSize;
             distance < NumberSize + (1 << DistanceBits) && distance <= at; ++distance) {
            if (NumberAt(_bytes, at - distance) != number) continue;
            Try(at, NumberSize, Step::Again, std::uint32_t(distance - NumberSize), DistanceBits);
            break;
        }
    }

    /// Tries to move the place and to copy the bytes there.
    void TryShifts(std::ptrdiff_t at, size_t same) {
        const Way before = _ways[size_t(at)];
        for (std::ptrdiff_t by = -MaxShift; by < MaxShift; ++by) {
            const size_t count = SameBytes(at, Place(at) + by * NumberSize);
            if (by == 0 || count <= same + 1) continue;
            const int cost = before.cost + StepCodes[size_t(Step::Shift)].length + ShiftBits +
                             StepCodes[size_t(Step::Copy)].length + CountLength(std::uint32_t(count));
            Way& way = _ways[size_t(at) + count];
            if (cost < way.cost)
                way = {cost, at, before.shift + by * NumberSize, Step::Copy, std::uint32_t(count), true};
        }
    }

    void Write(BitWriter& writer, const Way& way) const {
        const auto begin = [&](Step step) {
            writer.Write(StepCodes[size_t(step)].bits, StepCodes[size_t(step)].length);
        };
        if (way.isShifted) {
            begin(Step::Shift);
            const std::ptrdiff_t by = (way.shift - _ways[size_t(way.from)].shift) / NumberSize;
            writer.Write(std::uint32_t(by + MaxShift), ShiftBits);
        }
        begin(way.step);
        switch (way.step) {
            case Step::Copy:
                return WriteCount(writer, way.value);
            case Step::Byte:
                return writer.Write(way.value, 8);
            case Step::Again:
                return writer.Write(way.value, DistanceBits);
            default:
                break;
        }
        const int length = std::bit_width(way.value);
        writer.Write(std::uint32_t(length), LengthBits);
        if (length > 1) writer.Write(way.value & ~(1u << (length - 1)), length - 1);
    }

    const Engine::ByteView _known, _bytes;
    std::vector<Way> _ways;  // the cheapest one to each byte
};

Step ReadStep(BitReader& reader) {
    std::uint32_t bits = 0;
    for (int length = 1;; ++length) {
        bits = bits << 1 | reader.Read(1);
        for (size_t step = 0; step < StepCount; ++step) {
            if (StepCodes[step].length == length && StepCodes[step].bits == bits) return Step(step);
        }
    }
}

std::uint32_t ReadDifference(BitReader& reader) {
    const int length = int(reader.Read(LengthBits));
    return Unfold(length < 2 ? std::uint32_t(length) : 1u << (length - 1) | reader.Read(length - 1));
}

}  // namespace

Engine::Bytes PackDelta(Engine::ByteView known, Engine::ByteView bytes) {
    return Packer(known, bytes).Pack();
}

Engine::Bytes UnpackDelta(Engine::ByteView known, Engine::ByteView packed, size_t maxBytes) {
    BitReader reader(packed);
    const size_t size = ReadCount(reader) - 1;
    if (size > maxBytes) Reader::Fail("fewer unpacked bytes");
    Engine::Bytes bytes;
    bytes.reserve(size);
    std::ptrdiff_t shift = 0;
    while (bytes.size() < size) {
        const size_t left = size - bytes.size();
        const auto at = std::ptrdiff_t(bytes.size()), place = at + shift;
        const auto add = [&](std::uint32_t number) {
            if (left < NumberSize) Reader::Fail("no number at the end");
            bytes.resize(bytes.size() + NumberSize);
            std::memcpy(&bytes[size_t(at)], &number, NumberSize);
        };
        switch (const Step step = ReadStep(reader)) {
            case Step::Copy: {
                const size_t count = ReadCount(reader);
                if (count > left || place < 0 || size_t(place) + count > known.size())
                    Reader::Fail("fewer bytes to copy");
                bytes.insert(bytes.end(), known.begin() + place,
                             known.begin() + place + std::ptrdiff_t(count));
                break;
            }
            case Step::Byte:
                bytes.push_back(std::uint8_t(reader.Read(8)));
                break;
            case Step::Again:
                add(NumberAt(bytes, at - NumberSize - std::ptrdiff_t(reader.Read(DistanceBits))));
                break;
            case Step::Shift:
                shift += (std::ptrdiff_t(reader.Read(ShiftBits)) - MaxShift) * NumberSize;
                break;
            default:
                add(Expect(step, known, place, bytes, at) + ReadDifference(reader));
        }
    }
    reader.ExpectEnd();
    return bytes;
}

}  // namespace Realtime
