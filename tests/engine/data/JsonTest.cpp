#include "engine/data/Json.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>

#include "engine/math/Random.h"
#include "engine/runtime/Text.h"

using namespace Engine;

namespace {

Json RandomTree(Random& random, int depth) {
    const auto text = [&] {
        std::string letters;
        for (int i = random.Int(0, 6); i > 0; --i)
            AppendCharacter(letters, random.Int(0, 4) ? random.Int(0, 700) : 0x1F600);
        return letters;
    };
    switch (random.Int(0, depth > 0 ? 7 : 5)) {
        case 0:
            return nullptr;
        case 1:
            return random.Int(0, 2) == 1;
        case 2:
            return static_cast<std::int64_t>(random.Bits());
        case 3:
            return random.Float(-1, 1) * std::pow(10.0, random.Int(-320, 300));
        case 4:
            return text();
        case 5: {
            JsonList list;
            for (int i = random.Int(0, 5); i > 0; --i) list.push_back(RandomTree(random, depth - 1));
            return list;
        }
        default: {
            JsonMap map;
            for (int i = random.Int(0, 12); i > 0; --i) map.Set(text(), RandomTree(random, depth - 1));
            return map;
        }
    }
}

}  // namespace

TEST(Json, KeepsTheOrderOfKeysAndTheKindsOfNumbers) {
    const std::string text =
        R"({"z":1,"a":[1.5,2.0,-9223372036854775808,1e+300,0],"m":{"t":true,"n":null},"e":{},"l":[]})";
    EXPECT_EQ(Json::Parse(text).Write(), text);
    const Json tree = Json::Parse(" { \"a\" : [ 5 , 5.0 , 5e0, 9223372036854775808 ] } ");
    const JsonList& numbers = tree.AsMap().At("a").AsList();
    EXPECT_TRUE(numbers[0].IsInteger());
    for (int i = 1; i < 4; ++i) EXPECT_FALSE(numbers[i].IsInteger());
    EXPECT_EQ(Json::Parse(R"({"a":1,"b":2,"a":3})").Write(), R"({"a":3,"b":2})");
}

TEST(Json, CopiesShareListsAndMaps) {
    const Json profile = JsonMap{{"friends", JsonList{"a"}}};
    const Json friends = profile.AsMap().At("friends");
    friends.AsList().push_back("b");
    EXPECT_EQ(profile.Write(), R"({"friends":["a","b"]})");
    EXPECT_TRUE(friends.IsSame(profile.AsMap().At("friends")));
    EXPECT_FALSE(friends.IsSame(JsonList{"a", "b"}));
}

TEST(Json, ReadsAndWritesEscapes) {
    EXPECT_EQ(Json::Parse(R"("\"\\\/\b\f\n\r\t\u00f1\ud83d\ude00\ud83dx")").AsText(),
              "\"\\/\b\f\n\r\tñ😀\uFFFDx");
    const Json text = std::string("\"\\\n\x01ñ😀");
    EXPECT_EQ(text.Write(), "\"\\\"\\\\\\u000a\\u0001ñ😀\"");
    EXPECT_EQ(text.WriteAscii(), R"("\"\\\u000a\u0001\u00f1\ud83d\ude00")");
}

TEST(Json, MalformedTextIsRejectedWithItsPosition) {
    try {
        Json::Parse("{\n \"a\": [1, 2}\n}");
        FAIL();
    } catch (const JsonError& error) {
        EXPECT_EQ(error.Message(), "line 2, column 12: expected ','");
    }
    for (const char* wrong :
         {"",     " ",       "{",         "[1,]",        "[1 2]",  "{a:1}", "{\"a\"}", "{\"a\":1,}", "01",
          "-",    "1.",      ".5",        "+1",          "1e",     "1e999", "nul",     "truex",      "\"",
          "\"\\", "\"\\x\"", "\"\\u12\"", "\"\\u12g4\"", "\"\n\"", "1 1",   "NaN",     "'a'"}) {
        EXPECT_THROW(Json::Parse(wrong), JsonError) << wrong;
    }
    EXPECT_THROW(Json::Parse(std::string(1000000, '[')), JsonError);
}

TEST(Json, UnsupportedValuesAreNotWritten) {
    EXPECT_THROW(Json(NAN).Write(), JsonError);
    const Json list = JsonList{};
    list.AsList().push_back(list);
    EXPECT_THROW(list.Write(), JsonError);
    list.AsList().clear();
}

TEST(Json, RandomTreesAreReadBackAndBrokenOnesAreHarmless) {
    Random random(8);
    for (int i = 0; i < 2000; ++i) {
        std::string text = RandomTree(random, 4).Write();
        ASSERT_EQ(Json::Parse(text).Write(), text);
        ASSERT_EQ(Json::Parse(Json::Parse(text).WriteAscii()).Write(), text);
        text[random.Int(0, static_cast<int>(text.size()))] = static_cast<char>(random.Int(0, 256));
        try {
            Json::Parse(text);
        } catch (const JsonError&) {
        }
    }
}

TEST(Json, ConvertsValuesToInt32) {
    EXPECT_EQ(Json().ToInt32(), 0);
    EXPECT_EQ(Json(true).ToInt32(), 1);
    EXPECT_EQ(Json(" -12").ToInt32(), -12);
    EXPECT_EQ(Json(-2.9).ToInt32(), -2);
    EXPECT_EQ(Json(2147483647).ToInt32(), 2147483647);
    EXPECT_THROW(Json(2147483648).ToInt32(), OverflowError);
    EXPECT_THROW(Json("2147483648").ToInt32(), OverflowError);
    EXPECT_THROW(Json(1e300).ToInt32(), OverflowError);
    EXPECT_THROW(Json("").ToInt32(), InvalidCastError);
    EXPECT_THROW(Json(JsonList{}).ToInt32(), InvalidCastError);
    EXPECT_THROW(Json("5").AsInt64(), InvalidCastError);
}

TEST(Json, SinglePrecisionKeepsItsDigits) {
    EXPECT_EQ(Json(0.1f).Write(), "0.1");
    Random random(9);
    for (int i = 0; i < 100000; ++i) {
        const float number = std::bit_cast<float>(static_cast<std::uint32_t>(random.Bits()));
        if (std::isfinite(number)) ASSERT_EQ(static_cast<float>(Json(number).AsDouble()), number);
    }
}
