#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Font.h"
#include "engine/drawing/Texture.h"
#include "engine/math/Rect.h"

namespace Engine {

/// Where paint lists find small pictures side by side in a few large textures: letters, icons, round corners.
/// So a whole canvas is drawn in a handful of calls. Each picture has the size that it gets on the screen.
class PaintStore {
  public:
    static PaintStore& Instance();

    struct Place {
        std::shared_ptr<const Texture> page;
        Rect part;  // in texture coordinates
    };
    struct GlyphPlace : Place {
        int left = 0, bottom = 0, width = 0, height = 0;  // pixels from the pen; a width of 0 shows nothing
    };

    /// Glyphs stand at quarters of a pixel: `quarter` is 0 to 3.
    const GlyphPlace& Glyph(const FontFace& face, uint32_t glyph, float pixelSize, int quarter);
    /// A part of a texture (in its pixels), halved `level` times. Null when it is better drawn from the
    /// texture itself: large ones and those that change all the time.
    const Place* TexturePart(const Texture& texture, const Rect& part, int level);
    /// The upper right corner of a rounded rectangle or of its outline, fading over `softness` pixels to the
    /// outside. All in pixels. The first column and row show the edges beside the corner, the last ones
    /// nothing; between them the shape's edge lies max(radius, lineWidth) from their start.
    const Place& Corner(float radius, float lineWidth, float softness);
    /// How many pixels a corner's picture has on each side.
    static int CornerSize(float radius, float lineWidth, float softness);
    /// A spot that is white all over.
    const Place& White();

    /// Grows when all pictures lose their places, because too many have come together. Pages that lists still
    /// show live on with them.
    unsigned Generation() const { return _generation; }
    /// Call between frames: makes room when there is little left.
    void Tidy();
    /// The same in any case, for when other things will be shown from now on. What is still shown finds its
    /// place anew with the next frame.
    void Clear();

  private:
    /// Pictures of about the same height stand side by side.
    struct Shelf {
        int bottom = 0, height = 0;
        int x = 0;  // where there is room
    };
    struct Page {
        int Top() const { return shelves.empty() ? 0 : shelves.back().bottom + shelves.back().height; }

        std::shared_ptr<Texture> texture;
        std::vector<Shelf> shelves;  // from the bottom up
    };
    struct Key {
        const void* object;
        uint64_t a, b, c;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        size_t operator()(const Key& key) const;
    };

    Place Add(const Picture& picture);
    std::pair<Page*, Shelf*> FindShelf(int width, int height);

    std::vector<Page> _pages;
    std::unordered_map<Key, GlyphPlace, KeyHash> _places;
    unsigned _generation = 1;
};

}  // namespace Engine
