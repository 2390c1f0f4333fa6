#include "protocol/players/Fudge.h"

#include <gtest/gtest.h>

using namespace Vornhelm::Tarnwick;
using Engine::Json;
using Engine::JsonList;
using Engine::JsonMap;

namespace {

constexpr std::int64_t Now = 1'700'012'345;

Json Sample() {
    return JsonMap{{"kind", "send"},
                   {"value", "100 % „Größe“ 🎯 \"x\"\n"},
                   {"numbers", JsonList{1, -2.5, true, nullptr}}};
}

}  // namespace

TEST(Fudge, DecodesWhatItEncodesInBothDirections) {
    // A token may contain characters of any alphabet.
    for (const char* const token : {"a8098c1a-f86e-11da", "Größe-Ж-漢", ""}) {
        const Fudge fudge(token, Now);
        EXPECT_EQ(fudge.GetFromGame(fudge.Encode(Sample())).Write(), Sample().Write());
        EXPECT_EQ(fudge.Get(fudge.EncodeForGame(Sample())).Write(), Sample().Write());
    }
}

TEST(Fudge, IgnoresLineBreaksAndTrailingZeros) {
    const Fudge fudge("token", Now);
    std::string text = fudge.EncodeForGame(Sample());
    text.insert(text.size() / 3, "\r\n");
    text.append(5, '\0');
    EXPECT_EQ(fudge.Get(text).Write(), Sample().Write());
}

TEST(Fudge, NeedsTheSameTokenAndTimePeriod) {
    const std::string text = Fudge("token", Now).Encode(Sample());
    EXPECT_TRUE(Fudge("token", Now + 80'000).GetFromGame(text).IsMap());
    EXPECT_TRUE(Fudge("token", Now + 100'000).GetFromGame(text).IsNull());
    EXPECT_TRUE(Fudge("other", Now).GetFromGame(text).IsNull());
}

TEST(Fudge, RejectsEverythingElse) {
    const Fudge fudge("token", Now);
    EXPECT_TRUE(fudge.Get(fudge.EncodeForGame(JsonList{1})).IsNull());
    EXPECT_THROW(fudge.Get("no Base64!"), Engine::ArgumentError);
    for (const char* const text : {"", "a", "hello", "\xFF\xFE", "00000000"}) {
        EXPECT_TRUE(fudge.GetFromGame(text).IsNull());
    }
}

TEST(AcrobatUtillity, SplitsAndPacksTexts) {
    using Texts = std::vector<std::string>;
    EXPECT_EQ(AcrobatUtillity::SplitEven(std::string("abcde"), 2), (Texts{"abc", "de"}));
    EXPECT_EQ(AcrobatUtillity::SplitEven(std::string("abcdefgh"), 3), (Texts{"abc", "def", "gh"}));
    const std::string text(1000, 'x');
    const std::string packed = AcrobatUtillity::Pack(Engine::AsBytes(text));
    EXPECT_LT(packed.size(), 100u);
    EXPECT_EQ(AcrobatUtillity::Unpack(packed), text);
}
