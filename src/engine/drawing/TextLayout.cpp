#include "engine/drawing/TextLayout.h"

#include <fribidi.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

#include "engine/runtime/Text.h"

namespace Engine {

namespace {

/// Widths are sums of floats, and text that is laid out at its own preferred width must not wrap.
constexpr float Tolerance = 0.01f;

constexpr const char* WordJoiner = "\u2060";  // has no width and is invisible

/// A run of text with one face and colour.
struct Span {
    size_t first, length;
    bool bold;
    std::optional<Color> colour;
    FriBidiLevel level = 0;  // odd if it runs to the left
};

std::vector<Span> SpansOf(const std::string& text, const TextStyle& style) {
    if (!style.markup) return {{0, text.size(), style.bold, {}}};
    std::vector<Span> spans;
    std::vector<Color> colours;
    int bold = style.bold;
    size_t start = 0;
    const auto close = [&](size_t end) {
        if (end > start) {
            spans.push_back({start, end - start, bold > 0,
                             colours.empty() ? std::nullopt : std::optional(colours.back())});
        }
    };
    for (size_t at = text.find('<'); at != std::string::npos; at = text.find('<', at + 1)) {
        const size_t end = text.find('>', at);
        if (end == std::string::npos) break;
        const std::string tag = text.substr(at + 1, end - at - 1);
        const auto colour = tag.starts_with("color=") ? Color::TryParse(tag.substr(6)) : std::nullopt;
        const bool known = colour || tag == "/color" || tag == "b" || tag == "/b";
        if (!known) continue;
        close(at);
        start = end + 1;
        if (colour) colours.push_back(*colour);
        if (tag == "/color" && !colours.empty()) colours.pop_back();
        if (tag == "b") bold++;
        if (tag == "/b" && bold > 0) bold--;
    }
    close(text.size());
    return spans;
}

const Font& FontOf(const TextStyle& style) {
    return style.font ? *style.font : *Font::Default();
}

struct Letter : FontFace::ShapedGlyph {
    const FontFace* face;
    std::optional<Color> colour;
    char32_t character;  // the first one, if it consists of several
    FriBidiLevel level;

    bool IsSpace() const { return character == ' ' || character == '\t' || character == U'\u3000'; }
    bool EndsLine() const { return character == '\n'; }
    /// There are no spaces between Japanese and Chinese letters.
    bool AllowsBreakAfter() const {
        return IsSpace() || character == '-' || (character >= 0x3000 && character < 0xA000);
    }
    bool CannotStartLine() const {
        return std::u32string_view(U"、。，．！？：」』）ー").find(character) != std::u32string_view::npos;
    }
};

/// Whether the text may contain letters that run to the left.
bool RunsLeft(std::string_view text) {
    return std::any_of(text.begin(), text.end(), [](char byte) { return byte >= '\xD6' && byte <= '\xDF'; });
}

/// Splits a span where its direction changes: Arabic and Hebrew run to the left, the numbers in them do not.
std::vector<Span> DirectionsOf(const std::string& text, const Span& span) {
    std::string_view rest = std::string_view(text).substr(span.first, span.length);
    if (!RunsLeft(rest)) return {span};
    std::vector<FriBidiChar> characters;
    std::vector<size_t> places;
    while (!rest.empty()) {
        places.push_back(span.first + span.length - rest.size());
        characters.push_back(TakeCharacter(rest));
    }
    places.push_back(span.first + span.length);
    std::vector<FriBidiLevel> levels(characters.size());
    FriBidiParType direction = FRIBIDI_PAR_ON;  // that of the first letter that has one
    fribidi_log2vis(characters.data(), static_cast<int>(characters.size()), &direction, nullptr, nullptr,
                    nullptr, levels.data());
    // Leading spaces stay on the left, where they separate this span from the one before.
    for (size_t i = 0; i < levels.size() && characters[i] == ' '; i++) levels[i] = 0;
    std::vector<Span> spans;
    for (size_t i = 0; i < levels.size(); i++) {
        if (i == 0 || levels[i] != levels[i - 1]) {
            spans.push_back({places[i], 0, span.bold, span.colour, levels[i]});
        }
        spans.back().length = places[i + 1] - spans.back().first;
    }
    return spans;
}

/// Letters that the face lacks come from the first substitute that has them.
void AddLetters(std::vector<Letter>& letters, const std::string& text, const Span& span, const FontFace& face,
                size_t nextSubstitute = 0) {
    const std::vector<FontFace::ShapedGlyph> glyphs =
        face.Shape(text, span.first, span.length, span.level % 2 == 1);
    const auto isLacking = [&](size_t i) {  // control characters have no glyph of their own
        return glyphs[i].glyph == 0 && static_cast<unsigned char>(text[glyphs[i].byte]) >= ' ';
    };
    const auto isPart = [&](size_t i) { return i > 0 && glyphs[i].byte == glyphs[i - 1].byte; };
    for (size_t i = 0; i < glyphs.size(); i++) {
        const uint32_t first = glyphs[i].byte;
        const FontFace* const other = isLacking(i) ? Font::Substitute(nextSubstitute) : nullptr;
        if (!other) {
            std::string_view rest = std::string_view(text).substr(first);
            letters.push_back({{glyphs[i]}, &face, span.colour, TakeCharacter(rest), span.level});
            continue;
        }
        // If only an accent is missing, its letter has already been added.
        while (!letters.empty() && letters.back().byte == first) letters.pop_back();
        while (i + 1 < glyphs.size() && (isLacking(i + 1) || isPart(i + 1))) i++;
        const size_t end = i + 1 < glyphs.size() ? glyphs[i + 1].byte : span.first + span.length;
        AddLetters(letters, text, {first, end - first, span.bold, span.colour, span.level}, *other,
                   nextSubstitute + 1);
    }
}

std::vector<Letter> LettersOf(const std::string& text, const TextStyle& style) {
    const Font& font = FontOf(style);
    std::vector<Letter> letters;
    letters.reserve(text.size());
    for (const Span& span : SpansOf(text, style)) {
        for (const Span& part : DirectionsOf(text, span))
            AddLetters(letters, text, part, font.Face(part.bold));
    }
    for (Letter& letter : letters) {
        letter.x *= style.size;
        letter.y *= style.size;
        letter.advance *= style.size;
        if (letter.character < ' ') letter.advance = letter.character == '\t' ? style.size : 0;
    }
    // Accents can be stacked: with enough of them, a short text would cover the screen.
    std::erase_if(letters, [&](const Letter& letter) { return std::abs(letter.y) > style.size; });
    return letters;
}

struct Range {
    size_t first, end;
    float width;
};

/// Returns the letters of each line. Trailing spaces belong to the line but don't count towards its width.
std::vector<Range> LinesOf(const std::vector<Letter>& letters, float limit) {
    std::vector<Range> lines;
    size_t first = 0, breakAt = 0;
    float width = 0, visible = 0, visibleAtBreak = 0, widthAtBreak = 0;
    const auto finish = [&](size_t end, float lineWidth) {
        lines.push_back({first, end, lineWidth});
        first = breakAt = end;
    };
    for (size_t i = 0; i < letters.size(); i++) {
        const Letter& letter = letters[i];
        if (letter.EndsLine()) {
            finish(i + 1, visible);
            width = visible = 0;
            continue;
        }
        if (!letter.IsSpace() && width + letter.advance > limit + Tolerance && i > first) {
            if (breakAt > first) {  // after a space, a hyphen, or a Japanese or Chinese letter
                finish(breakAt, visibleAtBreak);
                width -= widthAtBreak;
            } else {  // inside a word that is longer than a line
                finish(i, visible);
                width = 0;
            }
        }
        width += letter.advance;
        if (!letter.IsSpace()) visible = width;
        if (letter.AllowsBreakAfter() && !(i + 1 < letters.size() && letters[i + 1].CannotStartLine())) {
            breakAt = i + 1;
            visibleAtBreak = visible;
            widthAtBreak = width;
        }
    }
    finish(letters.size(), visible);
    return lines;
}

/// Removes letters from the end of the last line until "…" fits, and appends it.
void Shorten(Range& line, std::vector<Letter>& letters, const TextStyle& style, float limit) {
    TextStyle plain = style;
    plain.markup = false;
    std::vector<Letter> ellipsis = LettersOf("…", plain);
    float width = 0;
    for (const Letter& letter : ellipsis) width += letter.advance;
    float kept = 0;
    size_t end = line.first;
    while (end < line.end && !letters[end].EndsLine() &&
           kept + letters[end].advance + width <= limit + Tolerance) {
        kept += letters[end++].advance;
    }
    while (end > line.first && letters[end - 1].IsSpace()) kept -= letters[--end].advance;
    for (Letter& letter : ellipsis) {
        letter.byte = letters[end].byte;
        letter.level = letters[end].level;
    }
    letters.erase(letters.begin() + end, letters.end());
    letters.insert(letters.end(), ellipsis.begin(), ellipsis.end());
    line.end = letters.size();
    line.width = kept + width;
}

/// Reorders the letters of a line from reading order to visual order.
void Arrange(std::span<Letter> line) {
    FriBidiLevel level = 0;
    for (const Letter& letter : line) level = std::max(level, letter.level);
    for (; level > 0; level--) {
        const auto isWithin = [=](const Letter& letter) { return letter.level >= level; };
        for (auto first = line.begin(); first != line.end();) {
            first = std::find_if(first, line.end(), isWithin);
            const auto end = std::find_if_not(first, line.end(), isWithin);
            std::reverse(first, end);
            first = end;
        }
    }
}

float LineHeight(const TextStyle& style) {
    const FontFace& face = FontOf(style).Face(style.bold);
    return (face.Ascent() + face.Descent()) * style.size * style.lineSpacing;
}

}  // namespace

std::string LiteralText(const std::string& text) {
    std::string literal;
    for (const char c : text) {
        literal += c;
        if (c == '<') literal += WordJoiner;
    }
    return literal;
}

std::string EmbeddedName(const std::string& name) {
    return RunsLeft(name) ? "\u2068" + name + "\u2069" : name;
}

TextLayout::TextLayout(const std::string& text, const TextStyle& style, Vector2 rectangle)
    : _size(style.size) {
    std::vector<Letter> letters = LettersOf(text, style);
    const auto byteOf = [&](size_t letter) {
        return letter < letters.size() ? letters[letter].byte : static_cast<uint32_t>(text.size());
    };
    const float unlimited = std::numeric_limits<float>::max();
    std::vector<Range> lines = LinesOf(letters, style.wraps ? rectangle.x : unlimited);

    const float lineHeight = LineHeight(style);
    const FontFace& face = FontOf(style).Face(style.bold);
    _descent = face.Descent() * _size;

    if (style.shortens) {
        const float room = std::max(1.0f, std::floor(rectangle.y / lineHeight + Tolerance));
        const bool isTooHigh = static_cast<float>(lines.size()) > room;
        if (isTooHigh) {
            lines.resize(static_cast<size_t>(room));
            lines.back().end = letters.size();  // so that a part of the next word can fill the line
        }
        const bool isTooLong = isTooHigh || lines.back().width > rectangle.x + Tolerance;
        if (isTooLong && lines.back().first < letters.size()) {
            Shorten(lines.back(), letters, style, rectangle.x);
        }
    }

    const float height = lineHeight * static_cast<float>(lines.size());
    _textSize.y = height;
    float top = rectangle.y;
    if (style.anchor == TextAnchor::Middle) top = (rectangle.y + height) / 2;
    if (style.anchor == TextAnchor::Bottom) top = height;

    _glyphs.reserve(letters.size());
    for (size_t i = 0; i < lines.size(); i++) {
        const Range& range = lines[i];
        Line line{};
        line.firstGlyph = _glyphs.size();
        line.firstByte = byteOf(range.first);
        line.endByte = byteOf(range.end);
        line.width = range.width;
        if (style.alignment == TextAlignment::Center) line.left = (rectangle.x - range.width) / 2;
        if (style.alignment == TextAlignment::Right) line.left = rectangle.x - range.width;
        // Centre the letters in a line that is higher or lower than the font's own.
        const float middle = top - lineHeight * (static_cast<float>(i) + 0.5f);
        line.baseline = middle - (face.Ascent() - face.Descent()) / 2 * _size;
        _textSize.x = std::max(_textSize.x, range.width);

        float pen = line.end = line.left;
        uint32_t last = 0;
        // The trailing spaces of a wrapped line take no room, even if the text runs to the left.
        for (size_t k = range.end; i + 1 < lines.size() && k > range.first && letters[k - 1].IsSpace(); k--) {
            letters[k - 1].level = 0;
        }
        const std::span<Letter> arranged(letters.begin() + range.first, letters.begin() + range.end);
        Arrange(arranged);
        for (const Letter& letter : arranged) {
            if (letter.EndsLine() || letter.character == '\r') continue;
            float before = pen, after = pen + letter.advance;
            const Vector2 position(pen + letter.x, line.baseline + letter.y);
            pen = after;
            if (letter.level % 2 == 1) {
                std::swap(before, after);
                // Its accents have already been added.
                for (size_t k = _glyphs.size(); k > 0 && _glyphs[k - 1].byte == letter.byte; k--) {
                    _glyphs[k - 1].caret = before;
                }
            }
            _glyphs.push_back({letter.face, letter.glyph, letter.byte, position, letter.colour, before});
            if (letter.byte >= last) line.end = after;
            last = std::max(last, letter.byte);
        }
        line.glyphCount = _glyphs.size() - line.firstGlyph;
        _lines.push_back(line);
    }
}

float TextLayout::PreferredHeight(const std::string& text, const TextStyle& style, float width) {
    const float limit = style.wraps ? width : std::numeric_limits<float>::max();
    return LineHeight(style) * static_cast<float>(LinesOf(LettersOf(text, style), limit).size());
}

float TextLayout::PreferredWidth(const std::string& text, const TextStyle& style) {
    float width = 0;
    for (const Range& line : LinesOf(LettersOf(text, style), std::numeric_limits<float>::max())) {
        width = std::max(width, line.width);
    }
    return width;
}

Vector2 TextLayout::CaretPosition(size_t byte) const {
    if (_lines.empty()) return {};
    auto line = _lines.begin();
    while (line + 1 != _lines.end() && (line + 1)->firstByte <= byte) ++line;
    float x = line->end;
    uint32_t nearest = line->endByte;
    for (size_t i = line->firstGlyph; i < line->firstGlyph + line->glyphCount; i++) {
        if (_glyphs[i].byte < byte || _glyphs[i].byte >= nearest) continue;
        nearest = _glyphs[i].byte;
        x = _glyphs[i].caret;
    }
    return {x, line->baseline - _descent};
}

size_t TextLayout::ByteAt(Vector2 point) const {
    if (_lines.empty()) return 0;
    auto line = _lines.begin();
    while (line + 1 != _lines.end() && point.y < line->baseline - _descent) ++line;
    size_t best = line->firstByte;
    float distance = std::numeric_limits<float>::max();
    const auto consider = [&](size_t byte, float x) {
        if (std::abs(x - point.x) < distance) {
            distance = std::abs(x - point.x);
            best = byte;
        }
    };
    for (size_t i = line->firstGlyph; i < line->firstGlyph + line->glyphCount; i++) {
        consider(_glyphs[i].byte, _glyphs[i].caret);
    }
    if (line + 1 == _lines.end()) consider(line->endByte, line->end);
    return best;
}

}  // namespace Engine
