#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "engine/drawing/Sprite.h"
#include "engine/drawing/TextLayout.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Rect.h"
#include "engine/runtime/Enum.h"

namespace Engine {

/// How an image appears gradually, for cool-downs, health and progress.
enum class FillMethod {
    Horizontal,  // origin 0 is left, 1 right
    Vertical,    // origin 0 is the bottom, 1 the top
    Radial360,   // around the centre; origin 0 is the bottom, 1 right, 2 the top, 3 left
};
ENUM_NAMES(FillMethod, Horizontal, Vertical, Radial360)

struct Fill {
    FillMethod method = FillMethod::Horizontal;
    int origin = 0;
    bool clockwise = true;
    float amount = 1;
};

/// What a widget looks like. Fill the list once, draw it in every frame, and refill it when the widget
/// changes:
///
///     if (changed || !list.IsCurrent()) {
///         list.Clear();
///         list.SetTransform(rectangle's matrix to screen pixels);
///         list.SetClip(the scroll area in screen pixels);        // if there is one
///         list.AddRoundedRectangle({0, 0, 300, 110}, 16, theme.panel);
///         list.AddText(layout, {24, 0}, theme.text);
///     }
///     painter.Draw(list, alpha);                                  // later lists cover earlier ones
///
/// Positions are in the transform's own space, with y up. They are rounded to whole pixels where that keeps
/// text and thin lines sharp. Nothing here needs a graphics device, so tests can read what is shown.
class PaintList {
  public:
    /// Removes all shapes, the transform and the clip rectangle.
    void Clear();
    /// Returns false if pictures that the list shows from the PaintAtlas have changed or lost their places
    /// there. The list must then be filled again.
    bool IsCurrent() const;
    bool IsEmpty() const { return _vertices.empty(); }

    // For the shapes that follow

    void SetTransform(const Matrix4& toScreen);
    /// In screen pixels. Pass nullopt to remove the limit.
    void SetClip(const std::optional<Rect>& clip) { _clip = clip; }

    // Shapes

    void AddRectangle(const Rect& rectangle, const Color& colour);
    /// Adds a rectangle with rounded corners. The radius is in canvas units, at most half of the shorter
    /// side. With a line width above 0, only the outline is drawn, inside the rectangle. With a softness
    /// above 0, the edge fades outwards over that width, as for a shadow or a glow.
    void AddRoundedRectangle(const Rect& rectangle, float radius, const Color& colour, float lineWidth = 0,
                             float softness = 0);
    /// Adds a straight line with smooth edges.
    void AddLine(Vector2 from, Vector2 to, float width, const Color& colour);

    /// Adds the sprite, stretched to the rectangle. If it has a border, its edges keep their size, with
    /// `pixelsPerUnit` texture pixels per canvas unit.
    void AddImage(const Sprite& sprite, const Rect& rectangle, const Color& colour, float pixelsPerUnit = 1);
    /// Adds a part of the sprite, ignoring its border.
    void AddPartialImage(const Sprite& sprite, const Rect& rectangle, const Color& colour, const Fill& fill);
    /// Adds a texture, or a part of it in texture coordinates. Use this for large pictures and render
    /// targets. The corners may be rounded; add a thin outline over them to smooth their edge. Set `slides`
    /// for a part that changes in each frame, so that no copy of it is kept.
    void AddTexture(const std::shared_ptr<Texture>& texture, const Rect& rectangle, const Color& colour,
                    const Rect& part = {0, 0, 1, 1}, float radius = 0, bool slides = false);
    /// Adds text. The lower left corner of the layout's rectangle is at `origin`. Letters with a colour of
    /// their own keep it, unless the text is a shadow.
    void AddText(const TextLayout& layout, Vector2 origin, const Color& colour, bool isShadow = false);

    // What the painter draws

    struct Vertex {
        float x, y;                     // screen pixels from the bottom left
        float u, v;                     // texture coordinates
        std::array<uint8_t, 4> colour;  // multiplied by alpha
        bool operator==(const Vertex&) const = default;
    };
    /// Vertices that show one texture, four for each quad. Those of an unrotated rectangle are in this order:
    /// lower left, lower right, upper right, upper left.
    struct Run {
        std::shared_ptr<const Texture> texture;
        size_t vertexCount;
    };
    std::span<const Vertex> Vertices() const { return _vertices; }
    std::span<const Run> Runs() const { return _runs; }

  private:
    /// The transform, divided into a scale from canvas units to pixels and a place on the screen.
    struct Frame {
        Vector2 origin, axisX{1, 0}, axisY{0, 1};
        Vector2 scale{1, 1};    // pixels per canvas unit
        bool isUpright = true;  // neither rotated nor mirrored: edges can be on whole pixels
    };
    struct Corner {
        Vector2 position, uv;
    };
    struct Source {
        std::shared_ptr<const Texture> texture;
        unsigned revision;
    };

    Rect ToPixels(const Rect& rectangle) const;
    void AddQuad(const std::shared_ptr<const Texture>& page, const Rect& pixels, const Rect& part,
                 const Color& colour);
    void AddRoundQuad(const std::shared_ptr<const Texture>& page, const Rect& pixels, const Rect& part,
                      float radius, const Color& colour);
    void AddPolygon(const std::shared_ptr<const Texture>& page, std::span<const Corner> corners,
                    const Color& colour);
    void Emit(const std::shared_ptr<const Texture>& page, std::span<const Corner> corners,
              const Color& colour);
    /// Returns where to get a part of a texture when drawing: a page of the PaintAtlas or the texture itself,
    /// and the part's place in it. `reduction` is the number of the part's pixels per screen pixel.
    std::pair<std::shared_ptr<const Texture>, Rect> Find(const std::shared_ptr<Texture>& texture,
                                                         const Rect& part, float reduction);

    Frame _frame;
    std::optional<Rect> _clip;
    std::vector<Vertex> _vertices;
    std::vector<Run> _runs;
    std::vector<Source> _sources;
    unsigned _generation = 0;
};

}  // namespace Engine
