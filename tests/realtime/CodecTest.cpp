#include <gtest/gtest.h>

#include <limits>

#include "realtime/Player.h"
#include "realtime/codec/Messages.h"

using namespace Realtime;
using namespace Realtime::Wire;

namespace {

const PlayerRef ann = std::make_shared<Player>(7, false);
PlayerRef FindAnn(std::int32_t actorNumber) {
    return actorNumber == 7 ? ann : nullptr;
}

TEST(Codec, EveryTypeIsPreserved) {
    const List values = {nullptr,
                         true,
                         std::uint8_t(255),
                         std::int16_t(-32768),
                         std::numeric_limits<std::int32_t>::min(),
                         std::numeric_limits<std::int64_t>::max(),
                         -0.1f,
                         1e300,
                         "naïve",
                         Engine::Bytes{0, 255},
                         Ints{-1, 70000},
                         Texts{"", "a"},
                         List{List{}, std::uint8_t(1)},
                         MakeTable({{"one", 1}, {1, "int"}, {std::uint8_t(1), "byte"}, {"none", nullptr}}),
                         Engine::Vector3{1, 2, 3},
                         Engine::Quaternion{0.5f, -0.5f, 0.5f, -0.5f},
                         ann};
    ASSERT_EQ(values.size(), std::variant_size_v<Value::Storage>);

    const List read = DecodeList(Encode(values), FindAnn);

    ASSERT_EQ(read.size(), values.size());
    for (size_t i = 0; i < values.size(); ++i) {
        EXPECT_STREQ(read[i].TypeName(), values[i].TypeName());
        EXPECT_EQ(ToText(read[i]), ToText(values[i]));
    }
    EXPECT_EQ(read.back().As<PlayerRef>(), ann);
    EXPECT_EQ(read[13].As<TableRef>()->Count(), 4u) << "keys of different types were taken for the same one";
}

TEST(Codec, AValueCanOnlyBeReadAsItsOwnType) {
    enum class Team : std::uint8_t { Ct = 2 };
    const Value value = Team::Ct;
    EXPECT_EQ(value.As<Team>(), Team::Ct);
    EXPECT_EQ(value.As<std::uint8_t>(), 2);
    EXPECT_THROW(value.As<std::int32_t>(), Engine::InvalidCastError);
    EXPECT_THROW(Value().As<std::int32_t>(), Engine::NullReferenceError);
    EXPECT_EQ(Value().As<TableRef>(), nullptr);
    const Table table = {{"kills", 3}};
    EXPECT_EQ(table.Get("kills", 0), 3);
    EXPECT_EQ(table.Get("deaths", 0), 0);
    EXPECT_THROW(table.Get<std::string>("kills", ""), Engine::InvalidCastError);
}

TEST(Codec, ValuesCanBeNestedEightLevelsDeep) {
    Value value = List{};
    for (int i = 0; i < 6; ++i) value = List{value};
    const Engine::Bytes deepest = Encode(List{value});
    EXPECT_NO_THROW(CheckList(deepest));
    EXPECT_THROW(Encode(List{Value(List{value})}), Engine::ArgumentError);

    Engine::Bytes deeper = {1, 12};  // a list of one list
    deeper.insert(deeper.end(), deepest.begin(), deepest.end());
    EXPECT_THROW(CheckList(deeper), Engine::OutOfRangeError);
    EXPECT_THROW(DecodeList(deeper, nullptr), Engine::OutOfRangeError);
}

// If any part of a message is missing or damaged, the message is refused or read as a different one, but
// nothing beyond it is read.
TEST(Codec, DamagedMessagesAreRefusedOrHarmless) {
    Instantiation message;
    message.view = 3001;
    message.name = "Ct_desert";
    message.data = Encode(List{1, "two", MakeTable({{"three", Engine::Bytes{1, 2, 3}}})});
    const Engine::Bytes whole = Encode(MessageHeader{5}, message);
    const auto read = [](Engine::ByteView bytes) {
        Reader reader(bytes);
        MessageId id;
        MessageHeader header;
        reader(id, header);
        const auto result = ReadMessage<Instantiation>(reader);
        DecodeList(result.data, nullptr);
        CheckList(result.data);
    };
    EXPECT_NO_THROW(read(whole));
    for (size_t length = 0; length < whole.size(); ++length) {
        EXPECT_THROW(read(Engine::ByteView(whole).first(length)), Engine::OutOfRangeError) << length;
    }
    for (size_t place = 0; place < whole.size(); ++place) {
        for (int bit = 0; bit < 8; ++bit) {
            Engine::Bytes damaged = whole;
            damaged[place] ^= std::uint8_t(1 << bit);
            try {
                read(damaged);
            } catch (const Engine::OutOfRangeError&) {
            }
        }
    }
}

// A count of four billion entries must not reserve memory for them.
TEST(Codec, CountsThatExceedTheMessageAreRefused) {
    const Engine::Bytes bytes = {0xff, 0xff, 0xff, 0xff, 0x0f, 0, 0};
    EXPECT_THROW(CheckList(bytes), Engine::OutOfRangeError);
    EXPECT_THROW(DecodeTable(bytes, nullptr), Engine::OutOfRangeError);
}

}  // namespace
