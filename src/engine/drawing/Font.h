#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

/// One cut of a typeface. Only text layout and the painter deal with it.
class FontFace {
  public:
    explicit FontFace(const std::string& path);
    ~FontFace();

    /// The picture of one glyph: how much of each pixel it covers, rows from the bottom.
    struct GlyphPicture {
        int width = 0, height = 0;
        int left = 0, bottom = 0;  // where it lies from the pen, in pixels
        std::vector<uint8_t> coverage;
    };
    /// `shift` moves the glyph to the right by a part of a pixel, 0 to 1.
    GlyphPicture Draw(uint32_t glyph, float pixelSize, float shift) const;

    struct ShapedGlyph {
        uint32_t glyph;
        uint32_t byte;  // where its letter starts in the text
        float x, y;     // offset from the pen
        float advance;
    };
    /// Turns text into glyphs with kerning, for a size of 1, in the order in which it is read.
    std::vector<ShapedGlyph> Shape(const std::string& text, size_t first, size_t length,
                                   bool isRightToLeft) const;

    /// For a size of 1, above and below the base line; both positive.
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }

  private:
    struct Library;
    std::unique_ptr<Library> _library;
    float _ascent = 0, _descent = 0;
};

/// A family of typefaces, regular and bold.
class Font {
  public:
    Font(std::string name, const std::string& regularPath, const std::string& boldPath);

    /// "Roboto" or "Roboto Condensed", of the system's font package. The same name gives the same font.
    static const std::shared_ptr<Font>& Find(const std::string& name);
    static const std::shared_ptr<Font>& Default() { return Find("Roboto"); }

    const std::string& Name() const { return _name; }
    const FontFace& Face(bool bold) const { return bold ? _bold : _regular; }
    /// Faces for letters that fonts lack: Japanese, Arabic, emoji. Each is opened when it is first asked for;
    /// null after the last.
    static const FontFace* Substitute(size_t index);

  private:
    std::string _name;
    FontFace _regular, _bold;
};

}  // namespace Engine
