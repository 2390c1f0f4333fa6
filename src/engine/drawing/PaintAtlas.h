#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Font.h"
#include "engine/drawing/Texture.h"
#include "engine/math/Rect.h"

namespace Engine {

/// The texture atlas for paint lists: a few large textures that contain many small pictures, such as letters,
/// icons and round corners, so that a whole canvas takes only a handful of draw calls. Each picture is stored
/// at about its size on the screen.
class PaintAtlas {
  public:
    static PaintAtlas& Instance();

    struct Region {
        std::shared_ptr<const Texture> page;
        Rect part;  // in texture coordinates
    };
    struct GlyphRegion : Region {
        int left = 0, bottom = 0, width = 0, height = 0;  // pixels from the pen; a width of 0 shows nothing
    };

    /// Glyphs are positioned in steps of a quarter pixel: `quarter` is 0 to 3.
    const GlyphRegion& Glyph(const FontFace& face, uint32_t glyph, float pixelSize, int quarter);
    /// Returns a part of a texture (in its pixels), halved `level` times. Returns null if the part should be
    /// drawn from the texture itself, because it is large, changes all the time, or is only on the graphics
    /// card.
    const Region* TexturePart(const Texture& texture, const Rect& part, int level);
    /// Returns the upper right corner of a rounded rectangle or of its outline, fading outwards over
    /// `softness` pixels. All sizes are in pixels. The first column and row contain the straight edges next
    /// to the corner, the last ones are empty. The shape ends max(radius, lineWidth) pixels after the first
    /// column and row.
    const Region& Corner(float radius, float lineWidth, float softness);
    /// Returns the width and height of a corner's picture in pixels.
    static int CornerSize(float radius, float lineWidth, float softness);
    /// Returns a completely white spot.
    const Region& White();

    /// Increases whenever all pictures lose their places, for example because there are too many. A page
    /// stays alive while a list shows it.
    unsigned Generation() const { return _generation; }
    /// Call this between frames. Clears the atlas if it has grown too large.
    void ClearIfTooLarge();
    /// Call this before showing something different, such as a match. What is still shown is added again with
    /// the next frame.
    void Clear();

  private:
    /// A row of pictures of about the same height.
    struct Shelf {
        int bottom = 0, height = 0;
        int x = 0;  // start of the free room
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

    Region Add(const Picture& picture);
    std::pair<Page*, Shelf*> FindShelf(int width, int height);

    std::vector<Page> _pages;
    std::unordered_map<Key, GlyphRegion, KeyHash> _regions;
    unsigned _generation = 1;
};

}  // namespace Engine
