#pragma once

#include <array>
#include <memory>

#include "engine/drawing/Texture.h"
#include "engine/math/Rect.h"

namespace Engine {

/// The width of a sprite's edges that keep their size when it is stretched, in texture pixels.
struct SpriteBorder {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool IsEmpty() const { return left <= 0 && bottom <= 0 && right <= 0 && top <= 0; }
};

/// A rectangle of a texture, drawn as an image or as a mark on a surface.
class Sprite : public Asset {
    REFLECTED(Sprite, Asset)

  public:
    /// Creates an empty sprite; only for sprites that are read from a file.
    Sprite() = default;
    /// The rectangle is in pixels from the bottom left, the pivot in fractions of the rectangle.
    Sprite(std::shared_ptr<Texture> texture, const Rect& rectangle, Vector2 pivot = {0.5f, 0.5f},
           const SpriteBorder& border = {});
    /// Shows the whole texture.
    explicit Sprite(std::shared_ptr<Texture> texture);

    const std::shared_ptr<Texture>& GetTexture() const { return _texture.Shared(); }
    Rect Rectangle() const { return {_rectangle.x, _rectangle.y, _rectangle.z, _rectangle.w}; }
    Vector2 Pivot() const { return _pivot; }
    SpriteBorder GetBorder() const { return {_border.x, _border.y, _border.z, _border.w}; }

    /// Returns the corners in this order: top left, top right, bottom left, bottom right.
    std::array<Vector2, 4> TextureCoordinates() const;

  protected:
    void WhenLoaded() override;

  private:
    AssetRef<Texture> _texture;
    Vector4 _rectangle;  // left, bottom, width, height in pixels; all 0 in a file means the whole texture
    Vector2 _pivot{0.5f, 0.5f};
    Vector4 _border;  // left, bottom, right, top
};

}  // namespace Engine
