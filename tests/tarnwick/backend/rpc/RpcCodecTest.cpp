#include <gtest/gtest.h>

#include "protocol/backend/Relationships.pb.h"
#include "protocol/backend/RpcCodecFactory.h"

using namespace Vornhelm::RpcSupport;
using Vornhelm::Brannic::Protobuf::Friend;
using Vornhelm::Brannic::Protobuf::None;
using Vornhelm::Brannic::Protobuf::RelatedPlayer;
using Vornhelm::Brannic::Protobuf::RelationshipStatus;

namespace {

std::string Hex(const std::string& bytes) {
    std::string text;
    for (const unsigned char byte : bytes) {
        const char* digits = "0123456789ABCDEF";
        if (!text.empty()) text += ' ';
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

/// Expects these bytes for a value, and the same value when they are decoded.
template <class T>
void ExpectWire(const T& value, const std::string& hex) {
    const std::string bytes = ParameterEncoder<T>::Encode(value).SerializeAsString();
    EXPECT_EQ(Hex(bytes), hex);
    Protobuf::RpcValue received;
    ASSERT_TRUE(received.ParseFromString(bytes));
    EXPECT_EQ(ResultDecoder<T>::Decode(received), value) << hex;
}

}  // namespace

TEST(RpcCodec, ValuesHaveTheBytesThatThePeerExpects) {
    using std::optional, std::string, std::vector;
    ExpectWire<string>("ab", "1A 04 0A 02 61 62");
    ExpectWire<string>("", "");
    ExpectWire<optional<string>>(std::nullopt, "08 01");
    ExpectWire<optional<string>>("", "");
    ExpectWire<vector<string>>({"x", "yz"}, "1A 07 0A 01 78 0A 02 79 7A");
    ExpectWire<std::int32_t>(20, "1A 02 08 14");
    ExpectWire<std::int32_t>(0, "");
    ExpectWire<std::int32_t>(-1, "1A 0B 08 FF FF FF FF FF FF FF FF FF 01");
    ExpectWire<vector<std::int32_t>>({1, 2, 300}, "1A 06 0A 04 01 02 AC 02");
    ExpectWire<std::int64_t>(1LL << 32, "1A 06 08 80 80 80 80 10");
    ExpectWire<optional<std::int64_t>>(std::nullopt, "08 01");
    ExpectWire<float>(1.5f, "1A 05 0D 00 00 C0 3F");
    ExpectWire<double>(1.5, "1A 09 09 00 00 00 00 00 00 F8 3F");
    ExpectWire<bool>(true, "1A 02 08 01");
    ExpectWire<bool>(false, "");
    ExpectWire<vector<bool>>({true, false, true}, "1A 05 0A 03 01 00 01");
    ExpectWire<std::uint8_t>(0, "1A 03 0A 01 00");
    ExpectWire<optional<std::uint8_t>>(10, "1A 03 0A 01 0A");
    ExpectWire<Engine::Bytes>({0, 255}, "1A 04 0A 02 00 FF");
    ExpectWire<RelationshipStatus>(Friend, "1A 02 08 03");
    ExpectWire<RelationshipStatus>(RelationshipStatus(77), "1A 02 08 4D");
    ExpectWire<vector<RelationshipStatus>>({Friend, None}, "12 02 08 03 12 00");
}

TEST(RpcCodec, MessagesAreNotWrapped) {
    RelatedPlayer player;
    player.mutable_player()->set_name("Ann");
    player.set_relationshipstatus(Friend);

    const auto encoded = ParameterEncoder<std::vector<RelatedPlayer>>::Encode({player, RelatedPlayer()});
    const auto decoded = ResultDecoder<std::vector<RelatedPlayer>>::Decode(encoded);
    ASSERT_EQ(decoded.size(), 2u);
    EXPECT_EQ(decoded[0].player().name(), "Ann");
    EXPECT_EQ(decoded[0].relationshipstatus(), Friend);
    EXPECT_FALSE(decoded[1].has_player());

    // A message with only default values is not null.
    EXPECT_TRUE(ResultDecoder<std::optional<RelatedPlayer>>::Decode(Protobuf::RpcValue()));
}

TEST(RpcCodec, RefusesWhatTheDeclaredTypeCannotHold) {
    Protobuf::RpcValue null;
    null.set_isnull(true);
    EXPECT_THROW(ResultDecoder<std::int32_t>::Decode(null), Engine::NullReferenceError);
    EXPECT_THROW(ResultDecoder<std::vector<RelatedPlayer>>::Decode(null), Engine::NullReferenceError);
    EXPECT_THROW(ResultDecoder<std::uint8_t>::Decode(Protobuf::RpcValue()), Engine::ArgumentError);

    Protobuf::RpcValue broken;
    broken.set_payload("\x0A\x7F");
    EXPECT_THROW(ResultDecoder<std::string>::Decode(broken), Engine::ArgumentError);
}
