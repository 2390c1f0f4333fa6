#include "engine/drawing/TextLayout.h"

#include <gtest/gtest.h>

#include "engine/runtime/Text.h"

using namespace Engine;

namespace {

std::vector<std::string> LinesOf(const std::string& text, const TextStyle& style, Vector2 rectangle) {
    std::vector<std::string> lines;
    const TextLayout layout(text, style, rectangle);
    for (const auto& line : layout.Lines()) {
        lines.push_back(text.substr(line.firstByte, line.endByte - line.firstByte));
    }
    return lines;
}

}  // namespace

TEST(TextLayout, WrapsBetweenWordsAndInsideLongOnes) {
    TextStyle style;
    style.size = 20;
    const float width = TextLayout::PreferredWidth("one two", style);
    using Lines = std::vector<std::string>;
    EXPECT_EQ(LinesOf("one two three", style, {width, 100}), (Lines{"one two ", "three"}));
    EXPECT_EQ(LinesOf("one\n\ntwo", style, {width, 100}), (Lines{"one\n", "\n", "two"}));
    EXPECT_EQ(LinesOf("", style, {width, 100}), Lines{""});
    EXPECT_GT(LinesOf("Donaudampfschifffahrt", style, {width, 100}).size(), 2u);
    EXPECT_EQ(LinesOf("Yu 漢字漢。", style, {width, 100}), (Lines{"Yu 漢字", "漢。"}));
    style.wraps = false;
    EXPECT_EQ(LinesOf("one two three", style, {width, 100}).size(), 1u);
}

TEST(TextLayout, ThePreferredHeightFitsTheWrappedText) {
    TextStyle style;
    style.size = 20;
    const std::string text = "A text that is long enough to need several lines";
    const float one = TextLayout::PreferredHeight("A", style, 100);
    const auto lines = LinesOf(text, style, {100, 0}).size();
    EXPECT_GT(lines, 2u);
    EXPECT_FLOAT_EQ(TextLayout::PreferredHeight(text, style, 100), one * static_cast<float>(lines));
    EXPECT_FLOAT_EQ(TextLayout::PreferredHeight(text, style, 10000), one);
}

TEST(TextLayout, ShortensWhatDoesNotFit) {
    TextStyle style;
    style.size = 20;
    style.shortens = true;
    const float height = TextLayout::PreferredHeight("A", style, 100);
    for (const bool wraps : {false, true}) {
        for (const char* text : {"A text that is much too long for this", "An unfathomable name"}) {
            style.wraps = wraps;
            const TextLayout layout(text, style, {100, height});
            ASSERT_EQ(layout.Lines().size(), 1u);
            EXPECT_LE(layout.TextSize().x, 100);
            EXPECT_GT(layout.TextSize().x, 60) << text;
        }
    }
    EXPECT_EQ(TextLayout("Fits", style, {100, height}).Glyphs().size(), 4u);
    style.size = 0;
    EXPECT_EQ(TextLayout("A label that shrinks to nothing", style, {100, height}).Lines().size(), 1u);
}

TEST(TextLayout, MarkupIsOnlyAppliedWhenEnabled) {
    const std::string text = "<color=#ff0000>a</color><b>b</b>";
    TextStyle style;
    EXPECT_EQ(TextLayout(text, style, {1000, 100}).Glyphs().size(), text.size());
    style.markup = true;
    const TextLayout layout(text, style, {1000, 100});
    ASSERT_EQ(layout.Glyphs().size(), 2u);
    EXPECT_EQ(layout.Glyphs()[0].colour, Color(1, 0, 0));
    EXPECT_FALSE(layout.Glyphs()[1].colour);
    EXPECT_NE(layout.Glyphs()[0].face, layout.Glyphs()[1].face);
    EXPECT_EQ(TextLayout("1 < 2 <i>", style, {1000, 100}).Glyphs().size(), 9u)
        << "an unknown tag is not shown as text";
    EXPECT_EQ(TextLayout(LiteralText(text), style, {1000, 100}).Glyphs().size(), text.size());
}

TEST(TextLayout, FontsCoverManyScriptsAndEmoji) {
    for (const std::string text :
         {"Νίκος", "Їжак", "ゆき と 漢字。", "안녕", "أمل", "שלום", "a😀b👍🏽 ❤️", "1️⃣"}) {
        const TextLayout layout(text, {}, {1000, 100});
        for (const auto& glyph : layout.Glyphs()) EXPECT_NE(glyph.glyph, 0u) << text << " at " << glyph.byte;
    }
}

TEST(TextLayout, StackedAccentsStayNearTheirLine) {
    EXPECT_EQ(TextLayout("x\u0302\u0301", {}, {100, 50}).Glyphs().size(), 3u);
    const TextLayout layout("x" + Replace(std::string(30, '^'), "^", "\u0301"), {}, {100, 50});
    for (const auto& glyph : layout.Glyphs())
        EXPECT_NEAR(glyph.position.y, layout.Lines()[0].baseline, layout.Size());
}

TEST(TextLayout, HebrewRunsToTheLeftAndItsNumbersToTheRight) {
    const std::string text = "אָב 12";  // with a vowel mark below the first letter
    const TextLayout layout(text, {}, {500, 50});
    std::vector<uint32_t> bytes;
    for (const auto& glyph : layout.Glyphs()) bytes.push_back(glyph.byte);
    EXPECT_EQ(bytes, (std::vector<uint32_t>{7, 8, 6, 4, 0, 0}));
    EXPECT_FLOAT_EQ(layout.CaretPosition(0).x, layout.TextSize().x);
    EXPECT_EQ(layout.ByteAt({layout.CaretPosition(4).x + 0.1f, 20}), 4u);
    // Hebrew starts at the right end even if it fills the line.
    const float width = TextLayout::PreferredWidth("אָב", {});
    EXPECT_FLOAT_EQ(TextLayout(text, {}, {width, 500}).CaretPosition(0).x, width);
}

TEST(TextLayout, ANameDoesNotReverseItsSentence) {
    const std::string text = EmbeddedName("אב") + ": c";
    EXPECT_EQ(TextLayout(text, {}, {500, 50}).Glyphs().back().byte, text.size() - 1);
}

TEST(TextLayout, FindsThePositionOfACaret) {
    TextStyle style;
    style.wraps = false;
    const std::string text = "añ b ";
    const TextLayout layout(text, style, {500, 50});
    float last = -1;
    for (const size_t byte : {0, 1, 3, 4, 5, 6}) {
        const Vector2 caret = layout.CaretPosition(byte);
        EXPECT_GT(caret.x, last) << byte;
        last = caret.x;
        EXPECT_EQ(layout.ByteAt({caret.x + 0.1f, 20}), byte);
    }
}
