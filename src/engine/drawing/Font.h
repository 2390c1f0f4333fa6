#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

/// One style of a typeface. Used only for text layout and by the PaintAtlas.
class FontFace {
  public:
    explicit FontFace(const std::string& path);
    ~FontFace();

    /// The image of one glyph: how much of each pixel it covers, in rows from the bottom.
    struct GlyphPicture {
        int width = 0, height = 0;
        int left = 0, bottom = 0;  // offset from the pen, in pixels
        std::vector<uint8_t> coverage;
    };
    /// `shift` moves the glyph to the right by a fraction of a pixel, 0 to 1.
    GlyphPicture Draw(uint32_t glyph, float pixelSize, float shift) const;

    struct ShapedGlyph {
        uint32_t glyph;
        uint32_t byte;  // where its letter starts in the text
        float x, y;     // offset from the pen
        float advance;
    };
    /// Turns text into glyphs in reading order, with kerning, for a size of 1.
    std::vector<ShapedGlyph> Shape(const std::string& text, size_t first, size_t length,
                                   bool isRightToLeft) const;

    /// How far letters reach above and below the baseline, for a size of 1. Both are positive.
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }

  private:
    struct Library;
    std::unique_ptr<Library> _library;
    float _ascent = 0, _descent = 0;
};

/// A typeface, regular and bold.
class Font {
  public:
    Font(std::string name, const std::string& regularPath, const std::string& boldPath);

    /// Returns "Roboto" or "Roboto Condensed" from the system's font package. The same name returns the same
    /// font.
    static const std::shared_ptr<Font>& Find(const std::string& name);
    static const std::shared_ptr<Font>& Default() { return Find("Roboto"); }

    const std::string& Name() const { return _name; }
    const FontFace& Face(bool bold) const { return bold ? _bold : _regular; }
    /// Returns a face for characters that Roboto lacks: Japanese, Arabic, emoji. Each face is opened when it
    /// is first requested. Returns null after the last one.
    static const FontFace* Substitute(size_t index);

  private:
    std::string _name;
    FontFace _regular, _bold;
};

}  // namespace Engine
