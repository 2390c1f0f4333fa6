#include "engine/data/MessageRecord.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/math/Random.h"
#include "engine/runtime/Error.h"

using namespace Engine;

namespace {

Bytes PackedBytes(std::uint32_t value) {
    MessageWriter writer;
    writer.WritePacked(value);
    return writer.Written();
}

enum class Metal : std::int32_t { Steel = 2 };

struct Spark {
    Vector2 Place;
    static void Exchange(auto& codec, auto& m) { codec(m.Place); }
};

struct Strike : MessageRecord<Strike> {
    int Damage = 0;
    float Angle = 0;
    Metal Surface{};
    std::vector<Spark> Sparks;
    std::vector<std::uint8_t> Layers;
    std::shared_ptr<Spark> Last = std::make_shared<Spark>();
    static void Exchange(auto& codec, auto& m) {
        codec(Engine::Packed(m.Damage), Thousandths(m.Angle), m.Surface, m.Sparks,
              Counted<std::uint8_t>(m.Layers), m.Last);
    }
};

}  // namespace

// Other players' devices depend on these bytes.
TEST(Message, NumbersHaveAFixedFormat) {
    MessageWriter writer;
    writer.WriteByte(7);
    writer.WriteBool(true);
    writer.WriteInt16(-2);
    writer.WriteUInt16(0x1234);
    writer.WriteInt32(-2);
    writer.WriteFloat(1);
    writer.WriteVector2({1, -2});
    writer.WriteVector3({0, 0, 2});
    writer.WriteText("ñ");
    EXPECT_EQ(writer.Written(), (Bytes{7, 1, 0xFE, 0xFF, 0x34, 0x12, 0xFE, 0xFF, 0xFF, 0xFF,           //
                                       0, 0, 0x80, 0x3F, 0,    0,    0x80, 0x3F, 0,    0,    0, 0xC0,  //
                                       0, 0, 0,    0,    0,    0,    0,    0,    0,    0,    0, 0x40,  //
                                       2, 0, 0xC3, 0xB1}));
}

TEST(Message, PackedNumbersTakeAsFewBytesAsTheyNeed) {
    const std::pair<std::uint32_t, Bytes> cases[] = {
        {0, {0}},
        {240, {0xF0}},
        {241, {0xF1, 0x01}},
        {300, {0xF1, 0x3C}},
        {2287, {0xF8, 0xFF}},
        {2288, {0xF9, 0, 0}},
        {67823, {0xF9, 0xFF, 0xFF}},
        {67824, {0xFA, 0xF0, 0x08, 0x01}},
        {(1 << 24) - 1, {0xFA, 0xFF, 0xFF, 0xFF}},
        {1 << 24, {0xFB, 0, 0, 0, 1}},
        {static_cast<std::uint32_t>(-1), {0xFB, 0xFF, 0xFF, 0xFF, 0xFF}},
    };
    for (const auto& [value, bytes] : cases) {
        EXPECT_EQ(PackedBytes(value), bytes) << value;
        EXPECT_EQ(MessageReader(bytes).ReadPacked(), value);
    }
    EXPECT_EQ(MessageReader(Bytes{0xFF, 1, 0, 0, 0}).ReadPacked(), 1);
}

TEST(Message, TheBufferEndsWithZerosAndGrowsByHalf) {
    MessageWriter writer;
    writer.WriteBytes(Bytes(60, 1));
    EXPECT_EQ(writer.Buffer().size(), 64);
    writer.WriteInt32(-1);
    EXPECT_EQ(writer.Buffer().size(), 64);
    writer.WriteByte(9);
    EXPECT_EQ(writer.Buffer().size(), 96);
    EXPECT_EQ(writer.Written().size(), 65);
    EXPECT_EQ(Bytes(writer.Buffer().begin() + 64, writer.Buffer().end()), [] {
        Bytes rest(32);
        rest[0] = 9;
        return rest;
    }());
    writer.WriteBytes(Bytes(100, 1));
    EXPECT_EQ(writer.Buffer().size(), 216);
}

TEST(Message, TheLengthOfTextIsLimited) {
    MessageWriter writer;
    writer.WriteText(std::string(32767, 'a'));
    EXPECT_THROW(writer.WriteText(std::string(32768, 'a')), ArgumentError);
    EXPECT_EQ(MessageReader(writer.Written()).ReadText().size(), 32767);
    EXPECT_EQ(MessageReader(Bytes{2, 0, 'a', 0xFF}).ReadText(), "a\uFFFD");
}

TEST(Message, MissingBytesAndInvalidNumbersThrow) {
    EXPECT_FALSE(MessageReader(Bytes{2}).ReadBool());
    EXPECT_THROW(MessageReader(ByteView()).ReadByte(), OutOfRangeError);
    EXPECT_THROW(MessageReader(Bytes{1, 2, 3}).ReadInt32(), OutOfRangeError);
    EXPECT_THROW(MessageReader(Bytes{0xFF, 0xFF, 'a'}).ReadText(), OutOfRangeError);
    EXPECT_THROW(MessageReader(Bytes{0xFA, 1, 2}).ReadPacked(), OutOfRangeError);
    const Bytes twelve(12);
    EXPECT_EQ(MessageReader(twelve).CheckCount(3, 4), 3);
    EXPECT_THROW(MessageReader(twelve).CheckCount(4, 4), OutOfRangeError);
    EXPECT_THROW(MessageReader(twelve).CheckCount(static_cast<std::size_t>(1) << 63, 4), OutOfRangeError);
    for (const float wrong : {NAN, INFINITY, -INFINITY}) {
        MessageWriter writer;
        writer.WriteFloat(wrong);
        EXPECT_THROW(MessageReader(writer.Written()).ReadFloat(), OutOfRangeError);
    }
}

TEST(Message, RandomSequencesAreReadBack) {
    Random random(10);
    for (int round = 0; round < 200; ++round) {
        const std::uint64_t seed = random.Bits();
        MessageWriter writer;
        for (Random values(seed); values.Int(0, 50) != 0;) {
            writer.WritePacked(static_cast<std::uint32_t>(values.Bits()) >> values.Int(0, 32));
            writer.WriteFloat(values.Float(-1000, 1000));
            writer.WriteText(std::string(values.Int(0, 40), 'x'));
        }
        MessageReader reader(writer.Written());
        for (Random values(seed); values.Int(0, 50) != 0;) {
            const auto bits = static_cast<std::uint32_t>(values.Bits());
            ASSERT_EQ(reader.ReadPacked(), bits >> values.Int(0, 32));
            ASSERT_EQ(reader.ReadFloat(), values.Float(-1000, 1000));
            ASSERT_EQ(reader.ReadText().size(), values.Int(0, 40));
        }
        EXPECT_EQ(reader.Rest(), 0);
    }
}

TEST(Message, ARecordIsSentAsItsFieldsInOrder) {
    Strike strike;
    strike.Damage = 300;
    strike.Angle = -1.2345f;
    strike.Surface = Metal::Steel;
    strike.Sparks = {{{1, 0}}};
    strike.Layers = {7, 8};
    const Bytes bytes = WriteMessage(strike);
    EXPECT_EQ(bytes, (Bytes{0xF1, 0x3C, 0x2E, 0xFB, 2, 0, 0, 0, 1, 0, 0, 0, 0x80, 0x3F, 0, 0, 0, 0,  //
                            2,    7,    8,    0,    0, 0, 0, 0, 0, 0, 0}));

    const auto read = ReadMessage<Strike>(bytes);
    EXPECT_EQ(read.Damage, 300);
    EXPECT_FLOAT_EQ(read.Angle, -1.234f);
    EXPECT_EQ(read.Surface, Metal::Steel);
    ASSERT_EQ(read.Sparks.size(), 1u);
    EXPECT_EQ(read.Sparks[0].Place, (Vector2{1, 0}));
    EXPECT_EQ(read.Layers, strike.Layers);

    // A count that exceeds the remaining bytes must not allocate memory.
    EXPECT_THROW(ReadMessage<Strike>(Bytes{0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF}), OutOfRangeError);
}
