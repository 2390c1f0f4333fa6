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
    std::shared_ptr<Font> font;  // null: the default font
    float size = 32;             // canvas units
    bool bold = false;
    float lineSpacing = 1;  // 1 is the font's own
    TextAlignment alignment = TextAlignment::Left;
    TextAnchor anchor = TextAnchor::Top;
    bool wraps = true;
    /// Cuts off text that does not fit the rectangle, ending it with "…".
    bool shortens = false;
    /// Interprets <b>…</b>, and <color=…>…</color> with an HTML colour. Any other "<" is text.
    bool markup = false;
};

/// Escapes text so that labels with markup show it unchanged: for players' names and messages.
std::string LiteralText(const std::string& text);
/// Isolates a name from the sentence around it: an Arabic name at the beginning would reverse the sentence.
std::string EmbeddedName(const std::string& name);

/// Text that is broken into lines and placed in a rectangle. Sizes are in canvas units: the layout is the
/// same on every screen, and the painter draws it sharply at its final size.
class TextLayout {
  public:
    struct Glyph {
        const FontFace* face;
        uint32_t glyph;
        uint32_t byte;                // where its letter starts in the text
        Vector2 position;             // of the pen, from the rectangle's lower left corner
        std::optional<Color> colour;  // nullopt: the label's own
        float caret;                  // x of a caret before its letter
    };
    struct Line {
        size_t firstGlyph, glyphCount;
        uint32_t firstByte, endByte;
        float left, width, baseline;
        float end;  // x of a caret after the last letter, including spaces
    };

    TextLayout() = default;
    /// The rectangle's height only matters for the anchor and for shortening.
    TextLayout(const std::string& text, const TextStyle& style, Vector2 rectangle);

    /// Return the height that the text needs if it wraps at a width, and the width that it needs without
    /// wrapping.
    static float PreferredHeight(const std::string& text, const TextStyle& style, float width);
    static float PreferredWidth(const std::string& text, const TextStyle& style);

    const std::vector<Glyph>& Glyphs() const { return _glyphs; }
    const std::vector<Line>& Lines() const { return _lines; }
    float Size() const { return _size; }
    /// The width of the widest line and the height of all lines.
    Vector2 TextSize() const { return _textSize; }

    // For text inputs

    /// Returns the bottom of a caret before this byte of the text, from the rectangle's lower left corner.
    Vector2 CaretPosition(size_t byte) const;
    /// Returns the caret position closest to a point, as a byte of the text.
    size_t ByteAt(Vector2 point) const;

  private:
    std::vector<Glyph> _glyphs;
    std::vector<Line> _lines;
    float _size = 0;
    float _descent = 0;
    Vector2 _textSize;
};

}  // namespace Engine
