#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/Font.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/runtime/Enum.h"

namespace Engine {

enum class TextAlignment { Left, Center, Right };
ENUM_NAMES(TextAlignment, Left, Center, Right)
enum class TextAnchor { Top, Middle, Bottom };
ENUM_NAMES(TextAnchor, Top, Middle, Bottom)

struct TextStyle {
    std::shared_ptr<Font> font;  // unset: the default font
    float size = 32;             // canvas units
    bool bold = false;
    float lineSpacing = 1;  // 1 is the font's own
    TextAlignment alignment = TextAlignment::Left;
    TextAnchor anchor = TextAnchor::Top;
    bool wraps = true;
    /// Lines that are too long, and those beyond the rectangle's height, end in "…".
    bool shortens = false;
    /// Interprets <color=#rrggbb>…</color> and <b>…</b>. Any other "<" is text.
    bool markup = false;
};

/// Makes text show as it is on labels with markup too: for names and texts of other players.
std::string LiteralText(const std::string& text);
/// Keeps a name from turning the sentence in which it stands: an Arabic one at its beginning would.
std::string EmbeddedName(const std::string& name);

/// Text broken into lines and placed in a rectangle. Sizes are canvas units: the layout is the same whatever
/// the screen, and the painter draws it sharply at the size that it gets there.
class TextLayout {
  public:
    struct Glyph {
        const FontFace* face;
        uint32_t glyph;
        uint32_t byte;                // where its letter starts in the text
        Vector2 position;             // of the pen, from the rectangle's lower left corner
        std::optional<Color> colour;  // unset: the label's own
        float caret;                  // where one before its letter stands
    };
    struct Line {
        size_t firstGlyph, glyphCount;
        uint32_t firstByte, endByte;
        float left, width, baseline;
        float end;  // where a caret after the last letter stands, spaces included
    };

    TextLayout() = default;
    /// The rectangle's height matters only for the anchor and for shortening.
    TextLayout(const std::string& text, const TextStyle& style, Vector2 rectangle);

    /// The height that the text needs when it wraps at a width, and the width when it does not wrap.
    static float PreferredHeight(const std::string& text, const TextStyle& style, float width);
    static float PreferredWidth(const std::string& text, const TextStyle& style);

    const std::vector<Glyph>& Glyphs() const { return _glyphs; }
    const std::vector<Line>& Lines() const { return _lines; }
    float Size() const { return _size; }
    /// The widest line and all lines together.
    Vector2 TextSize() const { return _textSize; }

    // For text inputs

    /// Where a caret before this byte of the text stands: its foot, from the rectangle's lower left corner.
    Vector2 CaretPosition(size_t byte) const;
    /// The nearest place for a caret, as a byte of the text.
    size_t ByteAt(Vector2 point) const;

  private:
    std::vector<Glyph> _glyphs;
    std::vector<Line> _lines;
    float _size = 0;
    float _descent = 0;
    Vector2 _textSize;
};

}  // namespace Engine
