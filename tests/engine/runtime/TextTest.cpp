#include "engine/runtime/Text.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/math/Random.h"
#include "engine/runtime/Error.h"

using namespace Engine;

TEST(Text, FormatFillsNumberedPlaceholders) {
    EXPECT_EQ(Format("{1} of {0}, {1}", 5, "two"), "two of 5, two");
    EXPECT_EQ(Format("{0}", "{0} {1} {x"), "{0} {1} {x");
    EXPECT_EQ(Format("{a} {} { {0", 1), "{a} {} { {0");
    EXPECT_EQ(Format("{0}|{1}|{2}", std::optional<std::string>(), 0.5f, true), "|0.5|True");
    EXPECT_THROW(Format("{0} {1}", 5), ArgumentError);
    EXPECT_THROW(Format("{99999999999999999999}", 5), ArgumentError);
}

TEST(Text, NumbersAreShortAndCanBeReadBack) {
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(100000.0f), "100000");
    EXPECT_EQ(ToText(-0.0), "0");
    EXPECT_EQ(ToText(1e300), "1e+300");
    Random random(4);
    for (int i = 0; i < 20000; ++i) {
        const float number = std::bit_cast<float>(static_cast<std::uint32_t>(random.Bits()));
        if (number != number) continue;
        EXPECT_EQ(TryParse<float>(ToText(number)), number);
        EXPECT_EQ(TryParse<double>(ToText(1.0 / number)), 1.0 / number);
    }
}

TEST(Text, ParsingTakesTheWholeTextOrNothing) {
    EXPECT_EQ(TryParse<int>(" +12 "), 12);
    EXPECT_EQ(TryParse<int>("-2147483648"), std::numeric_limits<int>::min());
    EXPECT_EQ(TryParse<double>("1.5e3"), 1500);
    EXPECT_EQ(TryParse<bool>("TRUE"), true);
    for (const char* wrong : {"", " ", "+", "+-1", "1x", "1.0", "1 2", "2147483648", "0x10"}) {
        EXPECT_FALSE(TryParse<int>(wrong)) << wrong;
    }
    EXPECT_FALSE(TryParse<std::uint8_t>("256"));
    EXPECT_FALSE(TryParse<float>("1,5"));
}

TEST(Text, CaseCanBeChangedInAllAlphabets) {
    EXPECT_EQ(ToUpper("año straße žluťoučký привет ωμέγα ÿ ǆ 𐐨"), "AÑO STRAßE ŽLUŤOUČKÝ ПРИВЕТ ΩΜΈΓΑ Ÿ Ǆ 𐐀");
    EXPECT_EQ(ToLower("AÑO ŽLUŤOUČKÝ ПРИВЕТ ΩΜΈΓΑ Ÿ Ⅷ ẞ 𐐀"), "año žluťoučký привет ωμέγα ÿ ⅷ ß 𐐨");
    EXPECT_EQ(ToUpper("a\xFF\xC3"), "A\xFF\xC3");
}

TEST(Text, ConvertsToUtf16AndBack) {
    const std::string text = "a ñ € 😀";
    EXPECT_EQ(ToUtf16(text), u"a ñ € 😀");
    EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
    EXPECT_TRUE(IsUtf8(text));
    // Truncated, overlong (twice), half of a surrogate pair, beyond the last character, a lone continuation
    // byte.
    for (const char* wrong :
         {"\xE2\x82", "\xC0\x80", "\xE0\x80\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\x80"}) {
        EXPECT_FALSE(IsUtf8(wrong));
        EXPECT_EQ(ToUtf16(wrong).front(), 0xFFFD);
    }
    EXPECT_EQ(ToUtf8(std::u16string{0xD83D, u'a'}), "\uFFFDa");
}

TEST(Text, IsSplitReplacedAndTrimmed) {
    EXPECT_EQ(Split("a,,b,", ","), (std::vector<std::string>{"a", "", "b", ""}));
    EXPECT_EQ(Split("", ","), std::vector<std::string>{""});
    EXPECT_EQ(Replace("a--b--", "--", "+"), "a+b+");
    EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
}

TEST(Text, Base64IsReadBackAndInvalidTextIsRejected) {
    const std::pair<const char*, const char*> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}, {"\xFB\xFF", "+/8="}};
    for (const auto& [plain, encoded] : cases) {
        EXPECT_EQ(ToBase64(AsBytes(plain)), encoded);
        const auto decoded = FromBase64(encoded);
        ASSERT_TRUE(decoded) << encoded;
        EXPECT_EQ(AsText(*decoded), plain);
    }
    EXPECT_EQ(AsText(*FromBase64("Zm9v\r\nYg==")), "foob");
    for (const char* wrong : {"Z", "Zg", "Zg=", "Zg===", "Z===", "Zg==Zg==", "Zm9v-", "=", "Zm8=="}) {
        EXPECT_FALSE(FromBase64(wrong)) << wrong;
    }
}
